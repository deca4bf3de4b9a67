#pragma once

// Root of the platform objects, so that each can be deleted through any of its bases.
class KObjectBase {
public:
    virtual ~KObjectBase() = default;

protected:
    KObjectBase() = default;
    KObjectBase(const KObjectBase&) = default;
    KObjectBase& operator=(const KObjectBase&) = default;
};
