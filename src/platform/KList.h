#pragma once

#include "platform/KObjectBase.h"

// An object that can be in one KList at a time. Its destructor does not unlink it; the list's owner
// must do that first.
class KObjectListable : public KObjectBase {
public:
    KObjectListable() = default;
    KObjectListable(const KObjectListable&) = delete;
    KObjectListable& operator=(const KObjectListable&) = delete;

    KObjectListable* next = nullptr;
    KObjectListable* prev = nullptr;
    const KObjectListable* list = nullptr; // the list that contains it
};

// An intrusive doubly linked list; T derives from KObjectListable. It does not own its items, but
// an owner may call `deleteAll`.
template <class T>
class KList : public KObjectListable {
public:
    // Does nothing if the item is already in a list.
    void append(T& item)
    {
        if (item.list)
            return;

        item.list = this;
        item.next = nullptr;
        item.prev = tail;
        if (tail)
            tail->next = &item;
        else
            head = &item;
        tail = &item;
        ++count;
    }

    // Does nothing if the item is not in this list.
    void unlink(T& item)
    {
        if (item.list != this)
            return;

        if (item.prev)
            item.prev->next = item.next;
        if (item.next)
            item.next->prev = item.prev;
        if (head == &item)
            head = following(item);
        if (tail == &item)
            tail = static_cast<T*>(item.prev);
        item.next = item.prev = nullptr;
        item.list = nullptr;
        --count;
    }

    void deleteAll()
    {
        while (T* item = head) {
            unlink(*item);
            delete item;
        }
    }

    static T* following(const T& item) { return static_cast<T*>(item.next); }

    int count = 0;
    T* head = nullptr;
    T* tail = nullptr;
};
