#pragma once

// The slow bobbing and tilting of a creature that a display shows. It starts at a random point.
class Rocking {
public:
    static constexpr double VERT_TO_POS = 3; // pixels at which the bobbing turns round
    static constexpr double VERT_ACCEL = 5;
    static constexpr double VERT_MAX_SPEED = 5;
    static constexpr double ROTATE_TO_ANGLE = 5; // degrees at which the tilting turns round
    static constexpr double ROTATE_ACCEL = 50;
    static constexpr double ROTATE_MAX_SPEED = 15;

    Rocking();

    void update();
    double getVerticalOffset() const { return vertical.value; }
    double getAngle() const; // 0 to 360

private:
    struct Swing {
        double value;
        double accel;
        double speed = 0;

        void advance(double seconds, double limit, double maxSpeed);
    };

    Swing vertical;
    Swing tilt;
};
