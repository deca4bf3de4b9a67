#pragma once

#include "editor/forms/Form.h"

// A form that edits a copy of a plain record. Derived forms bind their fields to `record`.
template <class Record>
class RecordWindow : public Form {
public:
    // "Ok" passes the edited copy to `accept`, and closes the form if that returns true.
    void setVars(const Record& start, std::function<bool(const Record&)> accept)
    {
        record = start;
        acceptAction = std::move(accept);
        open();
    }

protected:
    RecordWindow(Window& parent, const std::string& name, const std::string& title, int width,
                 int height)
        : Form(parent, name, title, width, height)
    {
        addOkCancel([this] { return acceptAction(record); });
    }

    Record record;

private:
    std::function<bool(const Record&)> acceptAction;
};
