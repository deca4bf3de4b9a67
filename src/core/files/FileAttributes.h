#pragma once

#include "core/files/BinaryFile.h"
#include "core/files/XmlElement.h"
#include "core/math/Colour.h"
#include "core/math/Numbers.h"

#include <string>

namespace BGUI {

// These two let one list of attributes say what an XML element holds, for reading and for writing it:
//
//     template <class Self, class Attributes>
//     void describe(Self& self, const Attributes& attributes)
//     {
//         attributes.value("name", self.name);
//     }

// Reads attributes into values. A missing attribute leaves its value unchanged.
class AttributeReader {
public:
    explicit AttributeReader(const XmlElement& element) : element(element) {}

    void value(const char* name, bool& v) const { element.queryBoolAttribute(name, v); }
    void value(const char* name, int& v) const { element.queryIntAttribute(name, v); }
    void value(const char* name, float& v) const { element.queryFloatAttribute(name, v); }
    void value(const char* name, double& v) const { element.queryDoubleAttribute(name, v); }
    void value(const char* name, std::string& v) const { element.queryStringAttribute(name, v); }
    void colour(Colour& v) const { v.readXML(element); }

    void wholeNumber(const char* name, double& v) const
    {
        int number = 0;
        if (element.queryIntAttribute(name, number) == 0)
            v = number;
    }

private:
    const XmlElement& element;
};

class AttributeWriter {
public:
    explicit AttributeWriter(XmlElement& element) : element(element) {}

    void value(const char* name, bool v) const { element.setBoolAttribute(name, v); }
    void value(const char* name, int v) const { element.setAttribute(name, v); }
    void value(const char* name, float v) const { element.setFloatAttribute(name, v); }
    void value(const char* name, double v) const { element.setDoubleAttribute(name, v); }
    void value(const char* name, const std::string& v) const { element.setAttribute(name, v); }
    void colour(const Colour& v) const { v.writeXML(element); }

    void wholeNumber(const char* name, double v) const
    {
        element.setAttribute(name, roundToInt(v));
    }

private:
    XmlElement& element;
};

// These two read and write the same list as a binary record: the values in order, without names.
class FieldReader {
public:
    explicit FieldReader(BinaryFile& file) : file(file) {}

    void value(const char*, bool& v) const { v = file.readBoolean(); }
    void value(const char*, int& v) const { v = file.readInt(); }
    void value(const char*, float& v) const { v = static_cast<float>(file.readDouble()); }
    void value(const char*, double& v) const { v = file.readDouble(); }
    void value(const char*, std::string& v) const { v = file.readString(); }

private:
    BinaryFile& file;
};

class FieldWriter {
public:
    explicit FieldWriter(BinaryFile& file) : file(file) {}

    void value(const char*, bool v) const { file.writeBoolean(v); }
    void value(const char*, int v) const { file.writeInt(v); }
    void value(const char*, double v) const { file.writeDouble(v); }
    void value(const char*, const std::string& v) const { file.writeString(v); }

private:
    BinaryFile& file;
};

}
