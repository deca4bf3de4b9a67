#pragma once

#include "core/Singleton.h"

namespace BGUI {

// The current language, and what the screens do differently in it.
class Languages : public Singleton<Languages> {
public:
    enum Language { english, french, german, italian, japanese, polish, russian, spanish };

    int getCurrentLanguage() const { return language; }
    // Takes effect when the texts are reloaded.
    void setOverrideCurrentLanguage(int index) { language = index; }

    const char* getStringsFile() const; // the file of the language's texts

    bool isNonEnglish() const { return language != english; }
    bool useJapaneseFont() const { return language == japanese; }
    bool useInternationalFont() const { return false; }
    bool showTitleTranslation() const;
    bool showOptionsTranslation() const { return language > french; }
    bool showGraphicButtonTranslation() const { return isNonEnglish(); }
    bool localizeSubtitles() const { return isNonEnglish(); }

private:
    friend class Singleton<Languages>;
    Languages() = default;
    ~Languages() = default;

    int language = english;
};

}
