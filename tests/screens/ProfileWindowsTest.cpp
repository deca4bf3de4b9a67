/*
 * Opens the windows for choosing, renaming and deleting players by taps and typed keys, and
 * compares what they show with the names, the active player and the progress that the game then
 * holds. The fixture adds "Ann" to "Player 1" and opens the list, so a test begins there with two
 * players. Steps build on each other, since a dialog left open would be in the way of the next
 * tap.
 */
#include "screens/Player.h"

#include "core/files/Pathnames.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/widgets/TextInput.h"
#include "profile/Profiles.h"
#include "screens/profiles/PlayerNameButton.h"
#include "support/FullDisk.h"

#include <map>

using Names = std::vector<std::string>;

namespace {

// Players can't open these windows: the main menu hides the icon that leads to them. The test shows it first.
class ProfileWindowsTest : public testing::Test {
protected:
    ProfileWindowsTest()
    {
        // "Ann" comes second in the list and "Player 1" stays active; the tests below count on
        // both.
        profiles.addProfile("Ann");
        Player::setShown(player.screen(ScreenName::mainMenu), "changeplayericon", true);
        player.step();
        player.choose("changeplayericon");
    }

    // Expects the list of players to be in sight. If the name is refused, the dialog that says so
    // is still open afterwards, and the caller has to cancel it before the next tap on the list.
    void enterName(const char* button, const std::string& name)
    {
        player.choose(button);
        EXPECT_FALSE(player.findShown("namealreadyexists"))
            << "a name is refused before one was typed";
        // For "editname" the field holds the old name with the cursor at its end, so without this
        // "Bob" would be added to "Player 1".
        player.shown<BGUI::TextInput>().setText("");
        player.type(name);
        player.step();
        player.key(host::Key::enter);
        player.settle();
    }

    // Members are set up in this order, so the game exists before the profiles are asked for, and
    // the constructor's body can use both.
    Player player;
    Profiles& profiles = Profiles::instance();
};

// Returns two names of players whose files would have the same name.
std::pair<std::string, std::string> namesWithOneHash()
{
    // Maps each hash to the first name that had it. The loop has no limit of its own: it ends with
    // the first hash that comes twice.
    std::map<std::string, std::string> seen;
    for (int i = 0;; ++i) {
        const std::string name = "P" + std::to_string(i * 7919);
        // If the hash is already there, emplace changes nothing and points to the older entry, so
        // the pair returned is the older name and the one just made.
        const auto [other, isNew] = seen.emplace(Profiles::hashProfileName(name), name);
        if (!isNew)
            return {other->second, name};
    }
}

}

TEST_F(ProfileWindowsTest, ANewNameStartsEmptyAndAnOldOneIsTypedOn)
{
    for (const auto& [button, name] : {std::pair{"newplayer", ""}, {"editname", "Player 1"}}) {
        player.choose(button);
        const auto& input = player.shown<BGUI::TextInput>();
        EXPECT_EQ(input.getText(), name) << button;
        EXPECT_EQ(input.getCursorPos(), input.getText().size()) << button;
        player.choose("cancel");
    }
}

TEST_F(ProfileWindowsTest, TakesNoEmptyName)
{
    player.choose("newplayer");
    // Asks the window itself for its button, because shown() looks only at visible widgets and
    // would throw while the button is hidden.
    const BGUI::Window& ok = *player.screen(ScreenName::enterNameWindow).getChild("ok");
    EXPECT_FALSE(ok.isVisible());
    player.type("Bob");
    player.step();
    EXPECT_TRUE(ok.isVisible());
}

TEST_F(ProfileWindowsTest, RefusesANameThatIsTaken)
{
    // The first name is given to a player in the steps below; the twin must then be refused,
    // though it is spelled differently.
    const auto [first, twin] = namesWithOneHash();
    // "Old" isn't in the list, but has left files that must not be overwritten.
    for (const auto& file :
         {Profiles::getEatenFilename("Old"), Profiles::getProgressFilename("Old")})
        ASSERT_TRUE(host::files::writeAtomic(
            BGUI::Pathnames::instance().getPreferences() + file + ".xml", ""));

    // Each step starts from the list that the one before it left, so the order matters. "B/o.b 2"
    // arrives as "Bob 2", the next step changes only the case of its first letter, and the one
    // after that gives the same player the first of the two names with one hash.
    const struct {
        const char* button;
        std::string typed;
        bool isRefused;
        Names after;
    } steps[] = {
        {"newplayer", "Ann", true, {"Player 1", "Ann"}},
        {"newplayer", "Old", true, {"Player 1", "Ann"}},
        {"editname", "Ann", true, {"Player 1", "Ann"}},
        {"editname", "Player 1", false, {"Player 1", "Ann"}},
        {"newplayer", "B/o.b 2", false, {"Player 1", "Ann", "Bob 2"}}, // signs can't be typed
        {"editname", "bob 2", false, {"Player 1", "Ann", "bob 2"}},    // the new one is selected
        {"editname", first, false, {"Player 1", "Ann", first}},
        {"newplayer", twin, true, {"Player 1", "Ann", first}},
    };
    for (const auto& step : steps) {
        enterName(step.button, step.typed);
        EXPECT_EQ(profiles.getNames(), step.after) << step.typed;
        // Stops the test at once, because with the wrong window open the taps of the later steps
        // would miss their buttons.
        ASSERT_EQ(player.findShown("namealreadyexists") != nullptr, step.isRefused) << step.typed;
        if (step.isRefused) {
            player.look("nametaken");
            player.choose("cancel");
        }
    }
}

TEST_F(ProfileWindowsTest, NamesEveryPlayer)
{
    for (const char* name : {"Player 1", "Ann"})
        EXPECT_TRUE(player.isWritten(name)) << name;
}

TEST_F(ProfileWindowsTest, TheChosenPlayerCanBeToldFromTheOthers)
{
    const BGUI::Window& ann = player.shown("Ann");
    const auto before = player.lookOf(ann);
    player.choose("Ann");
    player.hover(0, 0); // or the pointer would mark the name
    EXPECT_FALSE(player.lookOf(ann) == before);
}

TEST_F(ProfileWindowsTest, ChangesThePlayerOnlyAfterTheLoadingMessageWasDrawn)
{
    // The win belongs to "Player 1", who is still active. That it is gone at the end shows that
    // the progress was changed along with the name.
    Player::win("ducky1");
    player.choose("Ann");
    // Only taps, because choose() would settle and so carry the change through before the message
    // could be checked.
    player.tap(player.shown("ok"));
    player.tap(player.shown("newplayer")); // ignored while the change waits
    player.step(5);
    EXPECT_EQ(profiles.getActiveName(), "Player 1");
    EXPECT_TRUE(player.isWritten(BGUI::localText("ingameloading"))) << "nobody knows why it waits";

    player.keepPicture("changing");
    // Settling draws as well as updates, so the change that waits for its message can go on.
    player.settle();
    EXPECT_EQ(player.shown().getName(), ScreenName::mainMenu);
    EXPECT_EQ(profiles.getActiveName(), "Ann");
    EXPECT_FALSE(LevelProgress::instance().getLevelComplete(1, {"ducky1"}));
    player.choose("changeplayericon");
    EXPECT_EQ(player.shown<BGUI::ToggleButtonGroup>().getSelectedButton()->getName(), "Ann");
}

TEST_F(ProfileWindowsTest, AFullListTakesNoNewPlayer)
{
    for (const char* name : {"C", "D", "E", "F", "G"})
        enterName("newplayer", name);
    // Two players from the fixture and five new ones make seven, and with seven the button must be
    // gone.
    EXPECT_FALSE(player.findShown("newplayer"));
    player.look("players_full");
    EXPECT_LE(player.shown("G").getBottom(), player.shown("deleteplayer").getTop())
        << "the list covers the buttons";

    player.choose("deleteplayer");
    player.choose("yes");
    EXPECT_TRUE(player.findShown("newplayer")) << "one can't replace a deleted player";
}

TEST_F(ProfileWindowsTest, WhoDeletesAllPlayersMustCreateOne)
{
    // Two players are there at first, so one is left after the first round and none after the
    // second.
    for (int left = 1; left >= 0; --left) {
        player.choose("deleteplayer");
        player.choose("yes");
        EXPECT_EQ(profiles.getNames().size(), left);
    }
    EXPECT_FALSE(player.findShown("ok")) << "one can leave without a player";

    enterName("newplayer", "Zoe");
    // This tap also checks that the button is back, since choose() throws if it doesn't show.
    player.choose("ok");
    EXPECT_EQ(profiles.getActiveName(), "Zoe");
    EXPECT_TRUE(LevelProgress::instance().isInitialized()) << "the new player has no progress";
}

TEST_F(ProfileWindowsTest, AFullDiskChangesNothing)
{
    {
        // The disk object lives only in this block, which spans the choice of a player, the
        // renaming, the deletion and the way out. Each dialog must still open, or a tap throws.
        const support::FullDisk disk;
        player.choose("Ann");
        enterName("editname", "Bob");
        for (const char* widget : {"deleteplayer", "yes", "ok"})
            player.choose(widget);
    }
    EXPECT_EQ(player.shown().getName(), ScreenName::mainMenu);
    EXPECT_EQ(profiles.getNames(), (Names{"Player 1", "Ann"}));
    EXPECT_EQ(profiles.getActiveName(), "Player 1");
}

TEST_F(ProfileWindowsTest, ANameButtonHasAFrameOnlyWhileItIsDownOrUnderThePointer)
{
    PlayerNameButton button;
    button.setPixSize(200, 30);
    // Counts the vertices that the button alone puts into a frame, as it has no parent and nothing
    // else is drawn. The text has to wait until the end, because its letters would add vertices to
    // the count of zero expected for a button that is up.
    const auto verticesIn = [&](int state) {
        button.setState(state);
        support::drawFrame(player.headless, [&] { button.draw(); });
        return player.headless.engine.queue().vertices().size();
    };
    EXPECT_EQ(verticesIn(BGUI::Button::stateUp), 0);
    EXPECT_GT(verticesIn(BGUI::Button::stateOver), 0);
    EXPECT_GT(verticesIn(BGUI::Button::stateDown), verticesIn(BGUI::Button::stateOver))
        << "a pressed button isn't filled";
    button.setText("Ann");
    EXPECT_GT(verticesIn(BGUI::Button::stateUp), 0) << "the name is missing";
}
