#pragma once

#include "platform/KObjectBase.h"

// An object that can stand in one KList at a time. Its destructor leaves the list alone: whoever
// keeps the list unlinks the object first.
class KObjectListable : public KObjectBase {
public:
    KObjectListable() = default;
    KObjectListable(const KObjectListable&) = delete;
    KObjectListable& operator=(const KObjectListable&) = delete;

    KObjectListable* next = nullptr;
    KObjectListable* prev = nullptr;
    const KObjectListable* list = nullptr; // the list that it stands in
};

// A doubly linked list through the items themselves; T derives from KObjectListable.
// It only looks at its items, and `deleteAll` is for the list that owns them.
template <class T>
class KList : public KObjectListable {
public:
    // No effect when the item stands in a list already.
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

    // No effect when the item stands elsewhere or nowhere.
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
