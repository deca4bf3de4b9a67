/*
 * Keeps records of ads by name in a vector, which is loaded from and written to splashads.xml in
 * the preferences folder. Judging an ad only looks up its record. The two message methods change
 * the records, one after a showing and the other for a run without one. `readXML` has to come
 * before the first judgement and `writeXML` after the last change, or the counts of earlier runs
 * or of this one are lost.
 */
#include "online/promotion/SplashHistory.h"

#include "core/files/Pathnames.h"
#include "core/files/XmlDocument.h"
#include "host/Log.h"

#include <algorithm>
#include <limits>
#include <set>

namespace BGUI {

namespace {

std::string historyPath()
{
    return Pathnames::instance().getPreferences() + "splashads.xml";
}

// The counts come from a file, and may be as large as an int can be.
void countUp(int& count)
{
    if (count < std::numeric_limits<int>::max())
        ++count;
}

}

void SplashHistory::readXML()
{
    XmlDocument document;
    // A file that can't be loaded leaves the records as they are. Otherwise the file's records are
    // appended, so a second call would double them.
    if (!document.loadFile(historyPath()))
        return;

    XmlElement root = document.getRoot();
    while (const XmlElement element = root.iterateChildren("splashshown")) {
        SplashShownInPast& record = records.emplace_back();
        element.queryStringAttribute("name", record.name);
        element.queryIntAttribute("timesshown", record.timesShown);
        element.queryIntAttribute("runssincelastshown", record.runsSinceLastShown);
    }
}

void SplashHistory::writeXML() const
{
    XmlElement root("splashesshown");
    for (const SplashShownInPast& record : records) {
        XmlElement element("splashshown");
        element.setAttribute("name", record.name);
        element.setAttribute("timesshown", record.timesShown);
        element.setAttribute("runssincelastshown", record.runsSinceLastShown);
        root.insertEndChild(element);
    }

    XmlDocument document;
    document.setRoot(root);
    if (!document.saveFile(historyPath()))
        host::log(host::LogPriority::error, "online", "can't write " + historyPath());
}

bool SplashHistory::localShouldBeShown(const std::string& name, int showTimes,
                                       int showFrequency) const
{
    const auto record = std::ranges::find(records, name, &SplashShownInPast::name);
    // An unknown ad is due whatever its limits. With a frequency of 3, an ad shown in run 1 stands
    // at 1, is held back in run 2 (1 < 3) and run 3 (2 < 3), and is due again in run 4.
    return record == records.end() ||
           (record->timesShown < showTimes && record->runsSinceLastShown >= showFrequency);
}

void SplashHistory::messageShowing(const std::string& name)
{
    auto record = std::ranges::find(records, name, &SplashShownInPast::name);
    // Inserting may move the vector's storage, so the returned iterator replaces the old one. The
    // new record starts at 0 and is counted up to 1 below.
    if (record == records.end())
        record = records.insert(record, {name});
    countUp(record->timesShown);
    record->runsSinceLastShown = 1;
}

void SplashHistory::messageNotShowing(const std::vector<std::string>& names)
{
    constexpr int longAgo = 10000; // no frequency holds back an ad that was never shown
    constexpr std::size_t enoughRecords = 1000; // a server may name any number of ads

    std::set<std::string> counted;
    for (const std::string& name : names) {
        // A list may name an ad twice, which must not count as two runs.
        if (!counted.insert(name).second)
            continue;
        const auto record = std::ranges::find(records, name, &SplashShownInPast::name);
        // Once the limit is reached, known ads are still counted but new names are dropped. They
        // stay unknown, and so remain due.
        if (record != records.end())
            countUp(record->runsSinceLastShown);
        else if (records.size() < enoughRecords)
            records.push_back({name, 0, longAgo});
    }
}

}
