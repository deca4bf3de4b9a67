#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"
#include "entities/body/GravBuoyPoint.h"
#include "entities/look/Flipping.h"
#include "world/WorldBox.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace BGUI {
class AnimationDef;
struct ImageMapCellPair;
}
class Element;
class ShapeDefs;
class Skeleton;
class SoundEffect;
class SoundEffectLoop;

// All that a copy of an ElementEntity takes over by value, grouped by topic. A field added here is
// copied without further work. Only ElementEntity uses it, and its accessors explain the fields.
// Lengths are in sprite units, angles in degrees and times in seconds unless stated.
struct EntitySettings {
    // Searches read these two of every neighbour, so they lie together at the start.
    struct Placement {
        BGUI::Vector2d pos;
        double angle = 0;
        bool flipY = false;
    } placement;

    struct Size {
        double width = 50;
        double height = 50; // these three follow from the width
        double scale = 1;
        double diameter = 1;
        double actualArea = 10;
        double displayArea = 10;
        double initialArea = -1; // negative until the first actual area is set
        double throbArea = 10;   // the display area overshoots to this after a meal
        double throbTime = 1000;
    } size;

    struct Identity {
        std::string name;
        std::string scriptableName;
        std::string displayName;
        int aiCategory = -1;
        int eatenEntityIndex = -1;
        bool player = false;
        bool useOthersInterVars = false;
        int transferLevels = 1;
        int special = 0;
    } identity;

    // What the intersection file says of a definition.
    struct Geometry {
        int naturalWidth = 50;
        int naturalHeight = 50;
        double naturalDiameter = 1;
        double aspectRatio = 1;
        double areaCoverage = 0.6;
        BGUI::Vector2d stomachPos;
        BGUI::Vector2d mouthEntryPos;
        bool overrideReticle = false;
        WorldBox reticle;
        double reticleAspectRatio = 1;
        std::shared_ptr<ShapeDefs> collisionShapes; // these four are never null
        std::shared_ptr<ShapeDefs> mouthShapes;
        std::shared_ptr<ShapeDefs> helperArrowShapes;
        std::shared_ptr<ShapeDefs> roundedHelperArrowShapes;
    } geometry;

    struct Shadow {
        int type = 0;
        const BGUI::ImageMapCellPair* pair = nullptr;
        BGUI::Vector2d sourceOffset;
        BGUI::Vector2d offset;
        double width = 1;
        double height = 1;
        double opacity = 0.3;
        bool rotateWithEntity = false;
    } shadow;

    struct Look {
        std::shared_ptr<Skeleton> skeleton;
        const BGUI::ImageMapCellPair* simpleImage = nullptr;
        const BGUI::ImageMapCellPair* spriteImage = nullptr;
        std::shared_ptr<BGUI::AnimationDef> spriteAnimation;
        const BGUI::ImageMapCellPair* highlight = nullptr; // null: no ring while small
        int activeVisualRep = -1;
        int clipLeft = 0;
        int clipTop = 0;
        int clipRight = 0;
        int clipBottom = 0;
        BGUI::Colour colour;
        BGUI::Colour effectColour;
        std::optional<BGUI::Colour> secondEffectColour;
        bool heavyDebris = false;
        bool dontUseMini = false;
        bool includeTranslucentInCoverage = false;
    } look;

    struct Animation {
        bool flying = false;
        bool walking = false;
        bool walkerSwims = false;
        bool boat = false;
        bool alwaysFrequentUpdate = false;
        bool randomizePos = false; // for the first update in a level
        bool noSwimForceAppliedRecently = false;
        double feetDistFromCenter = 0.4;
        double moveSpeedMultiplier = 2;
        double moveSpeedMin = 0.25;
        double moveSpeedMax = 4;
        double idleSpeed = 1;
    } animation;

    struct Steering {
        bool sidescroll = false;
        bool directedTravel = false;
        bool moveToTurn = false;
        bool smoothTurn = true;
        bool allowTurn = false;
        bool allowSpin = false;
        bool applyForceOnlyInWater = false;
        bool limitToHorizontal = false;
        double limitAngle = 0;
        double turnRadius = 1.5;
        double minTurnTime = 1;
        double maxAngularVel = 360;
        double angularAccel = 1000;
        double flipOnBigAngle = 165;
        Flipping turnFlip{Flipping::turn};
        Flipping spinFlip{Flipping::spin};
    } steering;

    struct Physics {
        float linearDampingWater = 1;
        float linearDampingAir = 0;
        float angularDampingWater = 4;
        float angularDampingAir = 4;
        float density = 1;
        float friction = 0;
        float bounce = 0;
        float spinOnCollide = 0; // radians a second
        bool fixedRotation = false;
        bool staticBody = false;
        bool wobble = false;
        bool wobbleClockwise = false;
        bool goThroughEdge = true;
        bool noWallReaction = false;
        bool destroyOnWallHit = false;
        BGUI::Vector2d initialVel;
        double initialAngularVel = 0;
    } physics;

    struct Water {
        std::vector<GravBuoyPoint> buoyancyPoints;
        bool noGravity = false;
        bool generateSplash = true;
        bool checkBuoyancyAgainstWaves = false;
        bool underwater = false;
        bool wasUnderwater = false; // in the previous update
        double timeSinceSubstanceChange = 100;
    } water;

    struct Life {
        enum class Burst { none, small, explosion, blood };

        bool dead = false;
        bool removeFromEngine = false;
        double livedFor = 0;
        std::optional<double> length;
        double outOfBoundsFor = 0;
        Burst burst = Burst::small;
        bool wasEmitted = false;
        std::weak_ptr<Element> emittedBy;
    } life;

    struct Harm {
        struct Fraction {
            double value = 0;
            double ratio = 1;
        };

        Fraction fracMin;
        Fraction fracMax;
        double absDamage = 0;
        float damagerAreaMult = 1;
        float bleedAmount = 1;
        double ignoreIfBiggerArea = 8;
        bool alwaysDeadlyToGoo = false;
        bool neverDeadly = false;
        double timeSinceDamage = 1000;
    } harm;

    struct Eating {
        bool growEat = false;
        double eaterGrowthMultiplier = 1;
        double mouthBlood = 0; // an area that comes out when the mouth closes
        double bloodTrail = 0; // an area that leaks out after a meal
        double jawBlood = 0;   // an area that is not yet enough for a particle
        // A bite that began in the previous sub-level keeps the mouth open.
        double transferTime = 0;
        double transferArea = 0;
    } eating;

    // The state of a prey on its way into the stomach.
    struct Swallow {
        static constexpr double duration = 0.3;

        bool beingEaten = false;
        double time = 0;
        double speed = 1;
        double startArea = 10;
        BGUI::Vector2d offset;    // from the stomach at the start; x runs along the throat
        double relativeAngle = 0; // against the throat at the start
        bool turnSide = false;    // which end of a long prey goes in first
        bool particlesEmitted = false;
    } swallow;

    struct Sounds {
        SoundEffect* eaten = nullptr; // the sound system owns all of these
        SoundEffect* eaten2 = nullptr;
        SoundEffect* normalDeath = nullptr;
        SoundEffect* attack = nullptr;
        SoundEffect* damage = nullptr;
        SoundEffectLoop* loop = nullptr;
        SoundEffectLoop* firstLoop = nullptr;
        float eatenVolumeMod = 1;
        float eaten2VolumeMod = 1;
        SoundEffect* puffInAir = nullptr; // the bite of a player
        SoundEffect* puffAtSurface = nullptr;
        SoundEffect* puffUnderwater = nullptr;
    } sounds;
};
