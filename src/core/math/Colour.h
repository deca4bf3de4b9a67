#pragma once

#include <cstdint>
#include <string>

namespace BGUI {

class BinaryFile;
class XmlElement;

// Red, green, blue and opacity in 0..1. Constructors, setters and operators clamp; setHSV, readXML
// and readBinaryFloat do not.
class Colour {
public:
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    Colour() = default;
    Colour(float r, float g, float b, float a);
    explicit Colour(int type);               // see setColourType; white when unknown
    explicit Colour(const std::string& hex); // "ff8000", lower case; opaque

    void setColour(float r, float g, float b, float a);
    void setColourType(int type); // 0 white, 1 black, 2 grey, 3 red, 4 green, 5 blue

    std::int32_t getIntRepresentation() const; // a byte each for r, g, b, a, r highest
    void setIntRepresentation(std::int32_t packed);

    void setHSV(float h, float s, float v, float a);
    float getHue() const;
    float getSaturation() const;
    float getBrightness() const;

    void readBinary(BinaryFile& file); // a byte for each channel
    void writeBinary(BinaryFile& file) const;
    void readBinaryFloat(BinaryFile& file);
    void writeBinaryFloat(BinaryFile& file) const;
    void readXML(const XmlElement& element); // a missing channel stays as it is
    void writeXML(XmlElement& element) const;

    // All four channels, opacity included.
    Colour operator*(const Colour& other) const;
    Colour operator*(float f) const;
    Colour operator+(const Colour& other) const;

    bool operator==(const Colour&) const = default;
};

// Hue, saturation and value are all in 0..1.
void RGBToHSV(double r, double g, double b, double& h, double& s, double& v);
void HSVToRGB(double h, double s, double v, double& r, double& g, double& b);
double RGBToBrightness(double r, double g, double b);

void hexColourToFloat(const std::string& text, float& r, float& g, float& b);
int hexToDecimal(char c); // lower case only; 0 for anything else

}
