/*
 * The constructor binds each field to a getter and a setter of whichever entity the window holds
 * at the time, so the fields are built once and serve every call of edit. While the window is
 * updated, the field values are stored in the entity without waiting for "Ok". edit therefore
 * clones the entity first, and "Cancel" copies the shadow back from that clone.
 */
#include "tools/definitions/EntityShadowWindow.h"

#include "entities/ElementEntity.h"
#include "graphics/images/ImageMaps.h"

using namespace BGUI;

namespace {

using Entity = ElementEntity;

// Binds a list to a value that is read and set by name. A name that is no row selects none.
Field choiceOfNames(const std::string& label, Field::Place place, std::vector<std::string> names,
                    std::function<std::string()> get, std::function<void(const std::string&)> set)
{
    // The row is the distance from the start: with three names the second gives 1, and an unknown
    // name gives 3, one past the last row. The setter uses the row as an index, so it needs one
    // that exists. Both functions hold their own copies of the names and outlive this call.
    const auto getRow = [=] { return int(std::ranges::find(names, get()) - names.begin()); };
    return {label, Field::choice, place, bindTo(getRow, [=](int row) { set(names[row]); }), names};
}

// Makes one number field out of one axis of a vector property. The pointer is captured by
// reference, because it is still null when the constructor builds the fields and edit assigns it
// later. The referenced pointer must live as long as the binding.
Binding bindAxis(Entity::Pointer& entity, const Vector2d& (Entity::*get)() const,
                 void (Entity::*set)(const Vector2d&), double Vector2d::* axis)
{
    return bindTo([&entity, get, axis] { return std::invoke(get, *entity).*axis; },
                  [&entity, get, set, axis](double value) {
                      // The whole vector is read and written back, so the other axis keeps its
                      // value: setting x to 3 in (1, 2) gives (3, 2).
                      Vector2d point = std::invoke(get, *entity);
                      point.*axis = value;
                      std::invoke(set, *entity, point);
                  });
}

}

EntityShadowWindow::EntityShadowWindow(Window& parent, Widgets::Action onChanged)
    : Form(parent, "entityshadow", "Entity Shadow", 320, 510)
{
    setAlign(alignLeft, alignTop); // beside the entity, whose shadow follows every change
    setPixAlPos(0, 40);

    const auto source = [this](double Vector2d::* axis) {
        return bindAxis(entity, &Entity::getShadowSourceOffsetEnt,
                        &Entity::setShadowSourceOffsetEnt, axis);
    };
    const auto offset = [this](double Vector2d::* axis) {
        return bindAxis(entity, &Entity::getShadowOffsetEnt, &Entity::setShadowOffsetEnt, axis);
    };
    constexpr Field::Kind number = Field::shortDecimal;
    addFields({
        choiceOfNames(
            "Shadow Type", {20, 45, 200, 66}, {"none", "self", "shape"},
            [this] { return Entity::shadowTypeIntToString(entity->getShadowType()); },
            [this](const auto& name) {
                // The name is converted, not the row number, so the order of the rows need not
                // match the numbers of the types.
                entity->setShadowType(Entity::shadowTypeStringToInt(name));
            }),
        choiceOfNames(
            "Shadow Shape", {20, 137, 200, 46}, {"shadowcircle1", "shadowrect1"},
            [this] { return ImageMaps::instance().getPairName(entity->getShadowPair()); },
            [this](const auto& name) {
                entity->setShadowPair(ImageMaps::instance().getPair(name));
            }),
        {"Opacity",
         number,
         {20, 210, 130},
         bindTo(entity, &Entity::getShadowOpacity, &Entity::setShadowOpacity)},
        {"Shadow Source Offset", number, {20, 260, 130}, source(&Vector2d::x)},
        {"", number, {160, 278, 130}, source(&Vector2d::y)},
        {"Shadow Offset", number, {20, 310, 130}, offset(&Vector2d::x)},
        {"", number, {160, 328, 130}, offset(&Vector2d::y)},
        {"Shadow Size",
         number,
         {20, 360, 130},
         bindTo(entity, &Entity::getShadowWidthEnt, &Entity::setShadowWidthEnt)},
        {"",
         number,
         {160, 378, 130},
         bindTo(entity, &Entity::getShadowHeightEnt, &Entity::setShadowHeightEnt)},
        {"Rotate Shadow With Entity",
         Field::checkBox,
         {20, 415},
         bindTo(entity, &Entity::getRotateShadowWithEntity, &Entity::setRotateShadowWithEntity)},
    });

    const auto keep = [this, onChanged] {
        if (store())
            onChanged();
        return true;
    };
    // Only the shadow goes back. The entity stays the same object, so its other changes are kept
    // and the editor goes on showing it.
    addOkCancel(keep, "Ok", [this] { copyShadow(*atStart, *entity); });
}

void EntityShadowWindow::edit(std::shared_ptr<ElementEntity> shown)
{
    // Both pointers are set before the form opens: the bindings read `entity`, and the clone has
    // to be made before updateSelf starts to write to it.
    entity = std::move(shown);
    atStart = entity->cloneEntity();
    open();
}

void EntityShadowWindow::updateSelf()
{
    store();
    Form::updateSelf();
}

// Covers each value that this form edits. A new field needs a line here as well, or "Cancel" would
// not restore it and the definition editor would not hand it over when saving.
void EntityShadowWindow::copyShadow(const ElementEntity& from, ElementEntity& to)
{
    to.setShadowType(from.getShadowType());
    to.setShadowPair(from.getShadowPair());
    to.setShadowOpacity(from.getShadowOpacity());
    to.setShadowSourceOffsetEnt(from.getShadowSourceOffsetEnt());
    to.setShadowOffsetEnt(from.getShadowOffsetEnt());
    to.setShadowWidthEnt(from.getShadowWidthEnt());
    to.setShadowHeightEnt(from.getShadowHeightEnt());
    to.setRotateShadowWithEntity(from.getRotateShadowWithEntity());
}
