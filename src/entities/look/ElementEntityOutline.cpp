/*
 * Measures and walks the polygon outlines of an entity, and converts its reticle box between
 * stored fractions, world and screen. The shapes are in units of the entity's width, so lengths
 * taken here must be multiplied by a width before use. createRoundedHelperArrowShapes derives the
 * rounded outline from the helper arrow shapes and has to run again after these change. The walk
 * in getPosAlongShape gives evenly spaced points with normals, and it relies on the same Edge
 * arithmetic as the length that sets its step.
 */
#include "entities/ElementEntity.h"

#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

using BGUI::Matrix2d;
using BGUI::Vector2d;

namespace {

// One side of a polygon, from corner `index` to the next. The remainder closes the outline: in a
// polygon of four corners, edge 3 runs from corner 3 back to corner 0.
struct Edge {
    Edge(const ShapeDefConPoly& polygon, int index)
        : from(polygon.getPoint(index)),
          way(polygon.getPoint((index + 1) % polygon.getNumPoints()) - from)
    {}

    double length() const { return way.getR(); }
    Vector2d at(double share) const { return from + way * share; }

    // Has to stay declared before `way`, whose initialiser reads it.
    Vector2d from;
    Vector2d way;
};

// Shapes that are not polygons are passed over, so an outline made only of such shapes has length
// 0 and yields no points.
template <class Action>
void forEachPolygon(const ShapeDefs& shapes, Action action)
{
    for (const std::shared_ptr<ShapeDef>& shape : shapes.getShapes())
        if (const auto* const polygon = dynamic_cast<const ShapeDefConPoly*>(shape.get()))
            action(*polygon);
}

}

void ElementEntity::resetShapes()
{
    // Each list is replaced and not emptied, so whoever still holds an old ShapeDefs keeps its
    // shapes.
    for (std::shared_ptr<ShapeDefs>* list :
         {&geometry.collisionShapes, &geometry.mouthShapes, &geometry.helperArrowShapes,
          &geometry.roundedHelperArrowShapes})
        *list = std::make_shared<ShapeDefs>();
}

void ElementEntity::createRoundedHelperArrowShapes()
{
    // Starting from a new list lets a second call replace the earlier outline and not add to it.
    geometry.roundedHelperArrowShapes = std::make_shared<ShapeDefs>();
    forEachPolygon(getHelperArrowShapes(), [this](const ShapeDefConPoly& polygon) {
        const auto rounded = std::make_shared<ShapeDefConPoly>();
        // Each corner gives way to two points, one on either side of it. The edge from (0, 0) to
        // (10, 0) yields (2, 0) and (8, 0), so a square becomes an eight-sided polygon.
        for (int i = 0; i < polygon.getNumPoints(); ++i)
            for (const double share : {0.2, 0.8})
                rounded->addPoint(Edge(polygon, i).at(share), false);
        getRoundedHelperArrowShapes().getShapes().push_back(rounded);
    });
}

double ElementEntity::getShapeLength(const ShapeDefs& shapes)
{
    double length = 0;
    forEachPolygon(shapes, [&](const ShapeDefConPoly& polygon) {
        for (int i = 0; i < polygon.getNumPoints(); ++i)
            length += Edge(polygon, i).length();
    });
    return length;
}

double ElementEntity::getHelperOutlineLength() const
{
    return getShapeLength(getHelperArrowShapes());
}

double ElementEntity::getRoundedHelperOutlineLength() const
{
    return getShapeLength(getRoundedHelperArrowShapes());
}

// The walk passes at most one corner for each point, and what is left of a step carries over to the
// next edge and the next polygon.
void ElementEntity::getPosAlongShape(const ShapeDefs& shapes, int count, Points& points,
                                     Points& normals) const
{
    // Only `step` moves the walk forward. A count of 0 or an outline without length gives a step
    // of 0, with which the loop below would not end.
    const double step = count > 0 ? getShapeLength(shapes) / count : 0;
    if (!isUsableSize(step))
        return;

    Matrix2d toWorld = getEntityTransform();
    // Brings the shapes from units of the width to the natural size, which the entity's transform
    // expects.
    toWorld.scale(geometry.naturalWidth);
    double distance = 0; // along the current edge
    forEachPolygon(shapes, [&](const ShapeDefConPoly& polygon) {
        const Vector2d centre = toWorld * polygon.getPolyCenter();
        for (int i = 0; i < polygon.getNumPoints();) {
            const Edge edge(polygon, i);
            const double length = edge.length();
            // An edge between two equal corners has no length to divide by, so its point is the
            // corner itself.
            points.push_back(toWorld * edge.at(length > 0 ? distance / length : 0));
            // The normal points away from the polygon's centre and need not be at a right angle to
            // the edge.
            normals.emplace_back(points.back() - centre).normalize();

            distance += step;
            // With edges of 10 and a step of 4, the points lie at 0, 4 and 8, and the next
            // distance of 12 becomes 2 on the following edge.
            if (distance > length) {
                distance -= length;
                ++i;
            }
        }
    });

    // The walk has ended where it began.
    points.pop_back();
    // A step above 0 needs an outline with length, so at least one point and one normal have been
    // added by now.
    normals.pop_back();
}

// Appends to both lists without emptying them, so a caller that reuses its lists has to clear them
// first.
void ElementEntity::getPosAlongHelper(int count, Points& points, Points& normals) const
{
    getPosAlongShape(getHelperArrowShapes(), count, points, normals);
}

void ElementEntity::getPosAlongRoundedHelper(int count, Points& points, Points& normals) const
{
    getPosAlongShape(getRoundedHelperArrowShapes(), count, points, normals);
}

WorldBox ElementEntity::getReticleLocalPos() const
{
    const double width = size.width;
    if (!geometry.overrideReticle)
        return {-width / 2, -size.height / 2, width / 2, size.height / 2};

    // All four stored values are fractions of the width, the vertical ones too, so the box keeps
    // its shape at every size.
    const WorldBox& box = geometry.reticle;
    // Top and bottom change places as well as sign, which keeps top the smaller: with a width of
    // 100, top -0.2 and bottom 0.4 become -40 and 20.
    if (placement.flipY)
        return {box.left * width, -box.bottom * width, box.right * width, -box.top * width};
    return {box.left * width, box.top * width, box.right * width, box.bottom * width};
}

void ElementEntity::setReticleOrder()
{
    // A corner moved past its opposite, say left to 0.3 with right at 0.1, turns the box inside
    // out. The swaps restore left <= right and top <= bottom.
    WorldBox& box = geometry.reticle;
    if (box.left > box.right)
        std::swap(box.left, box.right);
    if (box.top > box.bottom)
        std::swap(box.top, box.bottom);
}

Vector2d ElementEntity::getReticleCornerScreen(ReticleCorner corner,
                                               const SpriteToScreen& mapping) const
{
    const WorldBox box = getReticleLocalPos();
    // `corner` holds a pointer to a member of WorldBox for each axis, so the same code serves
    // whichever corner is asked for.
    return mapping.getMatrix() * (placement.pos + Vector2d(box.*corner.x, box.*corner.y));
}

void ElementEntity::setReticleCornerScreen(ReticleCorner corner, const SpriteToScreen& mapping,
                                           const Vector2d& point)
{
    // Takes the steps of getReticleCornerScreen backwards: first the mapping, then the position,
    // then the width, which must not be 0. The new box shows only while overrideReticle is set.
    const Vector2d local = (mapping.getMatrix().getInverse() * point - placement.pos) / size.width;
    geometry.reticle.*corner.x = local.x;
    geometry.reticle.*corner.y = local.y;
    setReticleOrder();
}

void ElementEntity::drawReticleBox(const SpriteToScreen& mapping, double alpha) const
{
    const Vector2d from = getReticleCornerScreen(topLeft, mapping);
    const Vector2d to = getReticleCornerScreen(bottomRight, mapping);
    BGUI::Shapes::instance().drawRectEdge(nullptr, from.x, from.y, to.x, to.y, 1, 0, 1, alpha);
}

void ElementEntity::drawStomach(const Matrix2d& worldToScreen) const
{
    // Only the point goes through the matrix, so the circle keeps its size at every zoom.
    const Vector2d stomach = worldToScreen * getStomachWorldPos();
    BGUI::Shapes::instance().drawCircleEdge(nullptr, stomach.x, stomach.y, 3, 1, 0, 0, 1);
}

void ElementEntity::drawMouthEntry(const Matrix2d& worldToScreen) const
{
    const Vector2d mouth = worldToScreen * getMouthEntryWorldPos();
    const Vector2d stomach = worldToScreen * getStomachWorldPos();
    BGUI::Shapes::instance().drawArrow(nullptr, mouth.x, mouth.y, stomach.x, stomach.y, 1, 1, 1, 1);
}
