/*
 * Builds the lists of levels and answers questions about them. Two constant tables give names and
 * base seconds; the constructor turns each table into a list for one player and one for two, with
 * button positions and medal times worked out. After that the lists don't change, so lookups by
 * key can hand out pointers into them. Medal times come from such a lookup and are compared with a
 * finished time. The static layout functions don't use the lists.
 */
#include "profile/LevelDefinitions.h"

#include "core/math/Numbers.h"
#include "core/math/Vector2d.h"
#include "core/text/StringTable.h"
#include "profile/Options.h"

#include <cmath>
#include <span>

namespace {

// The seconds from which medal times are computed. A difficulty whose own value is 0 uses the
// common one.
struct BaseTimes {
    // Seconds before the slack that LevelDefinition adds, so the gold time in play is longer: 20
    // becomes 24.
    int common;
    int normal = 0;
    int hard = 0;
    int veryHard = 0;
};

// The deadly flag goes into the keys for one and for two players alike.
struct Level {
    const char* name;
    BaseTimes onePlayer;
    BaseTimes twoPlayers;
    bool deadly = false;
};

// clang-format off
constexpr Level mainLevels[] = {
    // name               one player            two players
    {"sink1part1",        {82},                 {74}},
    {"ducky1",            {32},                 {30}},
    {"lobster1",          {45, 0, 47, 49},      {36}},
    {"jump1",             {20},                 {20}},
    {"sink1part2",        {126},                {114}},
    {"paddlers1",         {49},                 {33}},
    {"barnacle2",         {40},                 {30}},
    {"pier2",             {30},                 {20}},
    {"crab1",             {110},                {90}},
    {"grass1",            {80},                 {58}},
    {"scuba1",            {190},                {135}},
    {"grass2",            {106},                {73}},
    {"frog1",             {54},                 {50}},
    {"sink1part3",        {64},                 {45}},
    {"attackhelicopter1", {54},                 {38}},
    {"salmon2",           {78},                 {66}},
    {"fisherman1",        {320},                {260}},
    {"moby1",             {118},                {102}},
    {"sink1",             {310},                {260}},
    {"dolphin2part1",     {66},                 {64}},
    {"coral1",            {65},                 {44}},
    {"treasure2",         {20},                 {16}},
    {"anemone1",          {46},                 {36}},
    {"coconut1",          {78},                 {68}},
    {"lifeguard1",        {122},                {90}},
    {"flying1",           {85},                 {82}},
    {"jellyfish1",        {48},                 {42}},
    {"mermaid1",          {162},                {140}},
    {"clampdown1",        {116},                {108}},
    {"octopus1",          {73},                 {65}},
    {"dolphin2part2",     {113, 116, 119, 121}, {85, 90, 95, 100}},
    {"anemone2",          {93},                 {55}},
    {"treasure1",         {106},                {92}},
    {"clampdown2",        {148},                {130}},
    {"crocodile1",        {45, 46, 47, 48},     {41, 43, 45, 47}},
    {"barrel1",           {43},                 {37}},
    {"aircraftcarrier1",  {140, 170, 220, 260}, {110, 160, 210, 250}},
    {"mines1",            {27},                 {27}},
    {"clampdown3",        {110},                {80}},
    {"fighterjet2",       {85},                 {63}},
    {"ferry1",            {196},                {125}},
    {"traffic1",          {73},                 {62}},
    {"dolphin2",          {258, 280, 300, 310}, {230, 260, 280, 290}},
    {"plankton1part1",    {433, 440, 450, 480}, {360, 400, 410, 440}},
    {"icecrate1",         {42},                 {32}},
    {"slideeasy1",        {40},                 {40}},
    {"plankton1part2",    {127, 130, 133, 135}, {127, 130, 133, 135}},
    {"garbage1",          {160},                {140}},
    {"iceburg1",          {133},                {108}},
    {"fighterjet1",       {82},                 {76}},
    {"plankton1part3",    {196},                {160}},
    {"iceburg3",          {78},                 {55}},
    {"hoopcourse1",       {24},                 {24}},
    {"iceburg2",          {206},                {180}},
    {"slidehard2",        {40},                 {40}},
    {"plankton1",         {834},                {720}},
};

// The row lengths in the constructor, 7, 5 and 3, add up to these 15 levels. One level more would
// lengthen the last row.
constexpr Level bonusLevels[] = {
    // name        one player       two players
    {"flying2",    {74},            {78}},
    {"pac1",       {50},            {52}},
    {"pac2",       {88},            {80}},
    {"squid1",     {69},            {69}},
    {"orca1",      {81},            {63}},
    {"salmon1",    {70, 0, 72, 74}, {52, 0, 55, 60}},
    {"lochness1",  {35},            {30}},
    {"coconut2",   {176},           {176}},
    {"junk1",      {35},            {25}, true},
    {"manatee1",   {13},            {10}},
    {"manatee2",   {14},            {10}},
    {"flying3",    {60},            {60}},
    {"skullhoop1", {40},            {34}},
    {"slideeasy2", {113},           {113}},
    {"slidehard1", {33},            {30}},
};
// clang-format on

// Buttons stand in three rows, each with its height.
struct Rows {
    // Only the first two lengths end a row; the third row takes all that is left.
    int lengths[3];
    int y[3];
};

// numPlayers chooses the base times and goes into each key, so one table gives two lists whose
// keys never compare equal.
std::vector<LevelDefinition> makeList(std::span<const Level> levels, int numPlayers,
                                      const Rows& rows)
{
    std::vector<LevelDefinition> list;
    list.reserve(levels.size());
    int row = 0;
    int column = 0;

    for (const Level& level : levels) {
        // Checked before a button is placed: with lengths 19, 24 and 13, the twentieth level
        // starts the second row at x = 100 and the forty-fourth starts the third.
        if (row < 2 && column == rows.lengths[row]) {
            ++row;
            column = 0;
        }
        LevelDefinition& definition = list.emplace_back(
            LevelKey{level.name, numPlayers, level.deadly}, 100 + 20 * column++, rows.y[row]);

        const BaseTimes& base = numPlayers == 1 ? level.onePlayer : level.twoPlayers;
        // Must come first, since it sets all five difficulties and would overwrite the times set
        // below.
        definition.setTimes(base.common);
        // 2 is "normal", so the two easier difficulties keep the common time. For lobster1 with
        // one player, {45, 0, 47, 49}, "normal" keeps 45 as well, "hard" gets 47 and "veryhard"
        // 49.
        int difficulty = 2;
        for (const int time : {base.normal, base.hard, base.veryHard}) {
            if (time > 0)
                definition.setTimesDifficulty(difficulty, time);
            // Counts on even when a value is 0, to stay in step with the values.
            ++difficulty;
        }
    }
    return list;
}

}

// The main rows of 19, 24 and 13 add up to the 56 main levels. A level added in the middle moves
// each later one on by a place, across the row ends too.
LevelDefinitions::LevelDefinitions()
    : mainOnePlayer(makeList(mainLevels, 1, {{19, 24, 13}, {100, 200, 300}})),
      bonusOnePlayer(makeList(bonusLevels, 1, {{7, 5, 3}, {330, 360, 390}})),
      mainTwoPlayers(makeList(mainLevels, 2, {{19, 24, 13}, {390, 490, 590}})),
      bonusTwoPlayers(makeList(bonusLevels, 2, {{7, 5, 3}, {620, 650, 680}}))
{}

const std::vector<LevelDefinition>& LevelDefinitions::getMainLevels(int numPlayers) const
{
    // Any number other than 1 gets the list for two players.
    return numPlayers == 1 ? mainOnePlayer : mainTwoPlayers;
}

const std::vector<LevelDefinition>& LevelDefinitions::getBonusLevels(int numPlayers) const
{
    return numPlayers == 1 ? bonusOnePlayer : bonusTwoPlayers;
}

// Searches the four lists in turn. Name, players and deadly must all match, so junk1 is found only
// with deadly set.
const LevelDefinition* LevelDefinitions::getLevelDefinition(const LevelKey& level) const
{
    for (const auto* list : {&mainOnePlayer, &bonusOnePlayer, &mainTwoPlayers, &bonusTwoPlayers}) {
        for (const LevelDefinition& definition : *list) {
            if (definition.key == level)
                return &definition;
        }
    }
    return nullptr;
}

void LevelDefinitions::getMedalTimes(int difficulty, const LevelKey& level, int& gold, int& silver,
                                     int& bronze) const
{
    if (const LevelDefinition* definition = getLevelDefinition(level)) {
        // The definitions hold whole seconds: jump1 for one player gives 24000, 30000 and 41000.
        gold = definition->getGoldTime(difficulty) * 1000;
        silver = definition->getSilverTime(difficulty) * 1000;
        bronze = definition->getBronzeTime(difficulty) * 1000;
    }
}

void LevelDefinitions::getTimeLimitMS(int difficulty, const LevelKey& level, int& limit) const
{
    if (const LevelDefinition* definition = getLevelDefinition(level))
        limit = definition->getTimeLimit(difficulty) * 1000;
}

int LevelDefinitions::getMedalType(int time, int gold, int silver, int bronze)
{
    const int hundredths = BGUI::timeMStoHundredths(time);
    // The parameter gold hides the enumerator, so the name must be qualified. Counting up from
    // here relies on the enum's order, from gold to noMedal.
    int medal = Medal::gold;
    // The limits must rise from gold to bronze. With 24000, 30000 and 41000, a time of 27000
    // misses the first, meets the second and earns silver; 42000 misses all three and ends at
    // noMedal.
    for (const int limit : {gold, silver, bronze}) {
        if (hundredths <= BGUI::timeMStoHundredths(limit))
            break;
        ++medal;
    }
    return medal;
}

int LevelDefinitions::getMedalType(int difficulty, const LevelKey& level, int time) const
{
    // An unknown level leaves these at 0, so a time of one second, for example, earns no medal.
    int gold = 0;
    int silver = 0;
    int bronze = 0;
    getMedalTimes(difficulty, level, gold, silver, bronze);
    return getMedalType(time, gold, silver, bronze);
}

std::string LevelDefinitions::getLevelDisplayName(const LevelKey& level, bool useDeadlyText,
                                                  bool useTwoPlayerText)
{
    BGUI::StringTable& texts = BGUI::StringTable::instance();
    // The key is built from the level's name, such as "jump1_level". An addition that doesn't
    // apply is passed as an empty string.
    return texts.getString(
        level.name + "_level", useDeadlyText && level.deadly ? texts.getString("deadlyname") : "",
        useTwoPlayerText && level.numPlayers == 2 ? texts.getString("twoplayername") : "");
}

void LevelDefinitions::getButtonPos(double centreX, double centreY, double radius,
                                    double startAngle, double endAngle, int count, int index,
                                    int& x, int& y)
{
    // The first button stands at startAngle and the last at endAngle: five buttons from 0 to 180
    // are 45 degrees apart. A single button stands at startAngle, and the test avoids a division
    // by zero.
    const double step = count > 1 ? (endAngle - startAngle) / (count - 1) : 0;
    BGUI::Vector2d offset;
    offset.setPolar(radius, startAngle + step * index);
    x = BGUI::roundToInt(centreX + offset.x);
    y = BGUI::roundToInt(centreY + offset.y);
}

void LevelDefinitions::getButtonPosSine(int index, int& x, int& y)
{
    x = 100 * index + 80;
    // Index 0 gives the smallest y, 170, and the wave swings up to about 470 and back in roughly
    // ten buttons. Index 1 gives 199, as the cast cuts off the fraction.
    y = static_cast<int>(std::sin(index / 1.570796 - 1.570795) * 150 + 320);
}

// Turns one button's place into the next. With a width of 1024 the limit is 874: 820 is followed
// by 930, and 930 by a new row at x = 50 with y greater by 110.
void LevelDefinitions::updateBonusCoordinates(int& x, int& y)
{
    if (x > Options::instance().getWidth() - 150) {
        x = 50;
        y += 110;
    } else {
        x += 110;
    }
}
