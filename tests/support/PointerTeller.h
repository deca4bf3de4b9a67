#pragma once

#include <string>

namespace support {

// A window that tells of each message of the pointer and goes on with the base afterwards, as screens
// do. Moves are left out: there is one in every update.
template <class Base>
class PointerTeller : public Base {
public:
    void messageMouseDrag(int x, int y, int button, bool moved) override
    {
        tell("drag");
        Base::messageMouseDrag(x, y, button, moved);
    }
    void messageMouseEnter(int x, int y, int button) override
    {
        tell("enter");
        Base::messageMouseEnter(x, y, button);
    }
    void messageMouseExit(int x, int y, int button) override
    {
        tell("exit");
        Base::messageMouseExit(x, y, button);
    }
    void messageMousePressed(int x, int y, int button) override
    {
        tell("press");
        Base::messageMousePressed(x, y, button);
    }
    void messageMouseReleased(int x, int y, int button) override
    {
        tell("release");
        Base::messageMouseReleased(x, y, button);
    }
    void messageMouseReleasedOut(int x, int y, int button) override
    {
        tell("out");
        Base::messageMouseReleasedOut(x, y, button);
    }
    void messageMouseDrop(int x, int y, int button) override
    {
        tell("drop");
        Base::messageMouseDrop(x, y, button);
    }

private:
    virtual void tell(const std::string& message) = 0;
};

}
