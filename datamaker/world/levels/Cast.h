#pragma once

#include "datamaker/world/levels/Draft.h"
#include "datamaker/world/levels/Order.h"
#include "datamaker/world/levels/Plan.h"

class ElementEntity;

namespace datamaker {

class Chart;

// Reads the lines of a sub-level that place players, creatures and emitters, and the areas and paths
// that they move in. Creatures keep clear of walls, but only of those that earlier lines have built.
class Cast {
public:
    Cast(Draft& draft, const Plan& plan) : draft(draft), plan(plan) {}

    // Each reads the rest of a line, and returns false if the line is wrong.
    bool setStart(Words& words);
    bool setPartner(Words& words);
    bool addArea(Words& words);
    bool addPath(Words& words);
    bool setCarry(Words& words) { return words.readNumber(carry); }
    bool addCreatures(Order order);

    // Reports a problem if a player who is as small as at the start could starve without losing.
    void checkEmitters();

    // Reports a problem with each special that walls keep from the players.
    void checkSpecials();

    // Adds the players' starts in front of all creatures of the layer. Returns false if the source has
    // no start.
    bool addStarts(int layer);

    const Larder& getLarder() const { return larder; }

private:
    struct Start {
        int creature = 0;
        BGUI::Vector2d pos;
    };
    struct Route {
        BGUI::Path path;
        bool loop = false;
    };
    using Boxes = std::vector<WorldBox>;
    struct Special {
        std::string line; // the file and line of it
        Boxes haunts;     // the places where it is or comes by
    };

    bool readStart(Words& words, Start& start);
    bool defineArea(const std::string& name, const Boxes& boxes);
    void addDefinedArea(const std::string& name, const Boxes& boxes);
    WorldBox boundsOfArea(const std::string& name) const;
    bool resolveNames(Order& order);
    std::optional<BGUI::Vector2d> findWallAcross(const std::string& areaName) const;
    bool hasRoomToRoam(const Order& order, const ElementEntity& definition);
    bool addCreature(const Order& order, const ElementEntity& definition, int index);
    void setMotion(const Order& order, ElementEntity& creature);

    // These make emitters and are in CastEmitting.cpp.
    bool setEmitter(const Order& order, ElementEntity& creature);
    bool hideEmitter(const Order& order, ElementEntity& creature);
    Boxes placesOf(const Order& order, const ElementEntity& creature) const;
    bool staysAtSurface(const Order& order) const;
    Boxes findPlacesToComeFrom(const Order& order, const ElementEntity& emitting) const;
    bool findsWay(const Order& order, const Chart& chart, const BGUI::Vector2d& from,
                  double farthest) const;
    bool feedsSmallestPlayer(const ElementEntity& emitting) const;

    // These place creatures and are in CastPlacing.cpp. `part` is 0 for the order's first creature and
    // 1 for its last.
    bool place(const Order& order, ElementEntity& creature, double part);
    Boxes hauntsOf(const Order& order, const ElementEntity& creature) const;
    void face(const Order& order, ElementEntity& creature);
    bool scatter(const Order& order, ElementEntity& creature);
    bool lower(const Order& order, ElementEntity& creature);
    bool isInWall(const ElementEntity& creature) const;
    bool hurtsPlayer(const ElementEntity& creature) const;
    std::shared_ptr<ElementEntity> playerAtStart() const; // null for an unknown creature

    Draft& draft;
    const Plan& plan;
    Larder larder;
    std::optional<Start> start;
    Start partner;
    double startArea = 2000;
    double carry = 1;
    std::map<std::string, Boxes> areas; // only the parts that are free of walls
    std::map<std::string, Route> routes;
    std::vector<std::shared_ptr<const ElementEntity>> placed; // without emitters
    std::vector<Special> specials;
    int namedEmitters = 0;     // without those that their lines name
    std::string firstEmitter;  // the file and line of it; empty if nothing is emitted
    bool feedsAnySize = false; // whether one emitter always has food for the smallest player
};

}
