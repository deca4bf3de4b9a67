/*
 * Turns variant rows into entity definitions. Each row's base is looked up in the definitions and
 * cloned, and the clone gets the row's name, settings, rules and controllers before it is
 * registered beside the base. A base must therefore be registered before the turn of its rows
 * comes. EatenEntityDefs receives the same entity where the base's kind is counted.
 */
#include "catalogue/variants/Variant.h"

#include "catalogue/bases/Base.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "host/Log.h"

namespace catalogue {
namespace {

void addVariant(ElementEntityDefs& defs, const Variant& variant)
{
    const ElementEntity* const original = defs.getDefRawPointer(variant.base);
    if (!original) {
        host::log(host::LogPriority::warning, "catalogue",
                  std::string(variant.name) + " is skipped: its base \"" + variant.base +
                      "\" is not registered");
        return;
    }

    // The changes go to a clone because the base stays registered and other rows may start from
    // it.
    const ElementEntity::Pointer entity = original->cloneEntity();
    entity->setName(variant.name, false);
    entity->setUseOthersInterVars(true);
    variant.settings.applyTo(*entity);
    addRules(*entity, variant.rules);
    addControllers(*entity, variant.controllers);

    // The kind is taken from the Base row, not from the clone. A base that findBase() does not
    // know, or one of an uncounted kind, leaves EatenEntityDefs alone, but the variant is still
    // registered.
    const Base* const base = findBase(variant.base);
    if (base && base->kind.type != Kind::uncounted)
        EatenEntityDefs::instance().setEaten(base->getKindName(), entity);
    defs.addDef(entity);
}

}

void addVariants(ElementEntityDefs& defs, Variants variants)
{
    for (const Variant& variant : variants)
        addVariant(defs, variant);
}

}
