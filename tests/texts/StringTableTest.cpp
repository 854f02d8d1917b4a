/*
 * Checks which texts the client shows: its own or the server's, in which language, and how
 * parameters, numbers and dates are filled in. The fixture prepares folders, device and clock, and
 * Start() creates the managers. Tests then play the server by raising the events of GameServer4X
 * themselves and by answering queued messages through Outbox. Restart(), SetUpDevice() and
 * Start(), in this order, make a new run of the program on the files that the last one saved.
 */
#include "texts/StringTable.h"

#include <gmock/gmock.h>

#include "core/TimeUtils.h"
#include "diagnostics/native/StandIns.h"
#include "engine/drawing/RichText.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "protocol/Definitions.h"
#include "protocol/Shared.h"
#include "protocol/StringTable.h"
#include "saving/PropertyStore.h"
#include "support/ContentFolder.h"
#include "support/EngineTest.h"
#include "support/Outbox.h"
#include "texts/Language.h"
#include "texts/LanguageSettingEntryView.h"
#include "texts/LanguageUtils.h"
#include "texts/LocalisedUIString.h"
#include "texts/OptionallyLocalisedString.h"

namespace {

using testing::HasSubstr;

class StringTableTest : public EngineTest {
 protected:
  // Start() is left to the tests, so that they can first change the device or look at the state
  // without texts.
  StringTableTest() { SetUpDevice(); }

  void SetUpDevice(const std::string& language = "en") {
    Folders::program = Folders::persistentData = folder;
    Folders::content = ContentFolder();
    Device::facts.language = language;
    DateTime::SetUtcNow(DateTime::Of(2020, 1, 1));
    // The program is built one minute before the clock's time, so a table that arrives now counts
    // as newer than the program's texts.
    Files::Write(folder / "buildTime.txt", "31/12/2019 23:59");
  }
  void Start() {
    // What an earlier run has saved must be loaded before the managers start.
    PropertyStore::Load();
    SceneObject& managers = SceneObject::New("managers");
    managers.Add<GameServer4X>();
    managers.Add<StringTable>();
    managers.Add<Language>();
    Frames(2);
  }
  static Server::StringTable Table(Languages language, const std::string& city) {
    // The city serves as the hash too, so a check of StringTable::Hash tells which table is in
    // use.
    return {.language = language,
            .strings = {{.id = "MENU_CITY", .content = city}, {.id = "menu_chat", .content = "x"}},
            .hash = city};
  }
};

TEST_F(StringTableTest, HasEveryTextThatTheClientNames) {
  // Before there are any texts a lookup gives an empty string, and the check of the log at the end
  // shows that it does so silently.
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "");
  Start();
  for (Strings id : EnumUtils::GetValues<Strings>()) {
    std::string text = StringTable::GetString(id);
    EXPECT_EQ(text.empty(), id == Strings::NONE) << EnumName(id);
    // Texts with a format for their first argument, such as "{0:N0}", are left out because "?" is
    // not a number.
    if (id == Strings::NONE || text.find("{0:") != text.npos) continue;
    // Five arguments serve the placeholders {0} to {4}.
    EXPECT_NO_THROW(Format(text, "?", "?", "?", "?", "?")) << EnumName(id);
  }
  EXPECT_THAT(logged, testing::IsEmpty());
}

TEST_F(StringTableTest, SaysWhatIsMissing) {
  Start();
  EXPECT_EQ(StringTable::GetString(Strings()), "");
  // A plain number and a Strings value take different ways: 5 comes back as a marked number, while
  // Strings(5) is reported as missing.
  EXPECT_EQ(StringTable::GetString(5), "<color=#ff0000>5</color>");
  EXPECT_EQ(StringTable::GetStringWithDefault(Strings(5), Strings::MENU_CITY), "City");
  EXPECT_EQ(StringTable::GetStringWithDefault(Strings(), Strings::MENU_CITY), "City");
  // This has to stand before the next lookup, the only one here that logs.
  EXPECT_TRUE(logged.empty());
  EXPECT_EQ(StringTable::GetString(Strings(5)), "<color=#ff0000>Missing:5</color>");
  EXPECT_EQ(logged.size(), 1u);
}

TEST_F(StringTableTest, KeepsTheServersTextsUntilThereIsANewerProgram) {
  Start();
  int heard = 0;
  StringTable::StringsTableHandlers += {kNoOwner, [&] { ++heard; }};
  // A table for a language that is not in use is kept, but changes no text and calls no handler.
  GameServer4X::_onStringTable(Table(Languages::French, "Ville"));
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "City");
  EXPECT_EQ(heard, 0);
  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Town");
  EXPECT_EQ(heard, 1);
  // The French table from before is used at once, without another message from the server.
  Language::EnsureLanguageSettingsMatchThese(Languages::French, Languages::EnglishUS, true);
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Ville");

  Restart();
  SetUpDevice();
  Start();
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Ville");
  EXPECT_EQ(StringTable::Hash, "Ville");

  Restart();
  SetUpDevice();
  // With the French file unreadable, the server's saved English takes over. The hash stays empty,
  // so that it does not claim a French table.
  Files::Write(folder / "Text-French", "damaged");
  Start();
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Town");
  EXPECT_EQ(StringTable::Hash, "") << "or the server would send no French";

  Restart();
  SetUpDevice();
  // The build of 2 January is newer than the tables saved on 1 January, so the program's own
  // "City" returns.
  Files::Write(folder / "buildTime.txt", "02/01/2020 00:00");
  Start();
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "City");
}

TEST_F(StringTableTest, TheProgramsTextsStayWhereTheServerHasNone) {
  Start();
  // The first run gets the table from the server, the second from the saved file, and both must
  // give the same results. BUTTON_STOP is not in the table, so its text comes from the program.
  for (int run = 0; run < 2; ++run) {
    if (run == 0) GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
    EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Town");
    EXPECT_EQ(StringTable::GetString(Strings::BUTTON_STOP), "Stop");
    EXPECT_EQ(StringTable::Hash, "Town") << "or the server would send them all again";
    Restart();
    SetUpDevice();
    Start();
  }
}

TEST_F(StringTableTest, TheServersEnglishStandsInForALanguageThatItDoesNotHave) {
  SetUpDevice("de");
  Start();
  int heard = 0;
  StringTable::StringsTableHandlers += {kNoOwner, [&] { ++heard; }};
  // There is no German table yet, so the English one is shown and the handlers are called.
  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Town");
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(StringTable::Hash, "") << "or the server would never send German";
  GameServer4X::_onStringTable(Table(Languages::German, "Stadt"));
  // Once German is there, a later English table no longer replaces it.
  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Stadt");
  EXPECT_EQ(StringTable::Hash, "Stadt");
}

TEST_F(StringTableTest, OldTextsStayOldWhenOtherLanguagesAreRenewed) {
  Start();
  GameServer4X::_onStringTable(Table(Languages::French, "Ville"));
  Restart();
  SetUpDevice();
  // The French table dates from 1 January, the program from 2 January and the English table from 3
  // January. Each language is measured by its own date: English is newer than the program, French
  // is not, and the arrival of English does not revive it.
  DateTime::SetUtcNow(DateTime::Of(2020, 1, 3));
  Files::Write(folder / "buildTime.txt", "02/01/2020 00:00");
  Start();
  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  Language::EnsureLanguageSettingsMatchThese(Languages::French, Languages::EnglishUS, true);
  EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), "Town") << "there is no newer French";
}

TEST_F(StringTableTest, AChosenLanguageStandsUntilTheServerAnswers) {
  // These are the statuses given to the waiting request. After a cut-off the request is queued
  // again, so each entry in a case's answers acknowledges one more ChangeLanguage.
  constexpr int kCutOff = -1, kHandled = 0, kRefused = 1;
  Start();
  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  GameServer4X::_onStringTable(Table(Languages::French, "Ville"));
  struct Case {
    std::vector<int> answers;
    std::string_view city;
  };
  // In the last case two cut-offs leave French standing and the refusal then brings back English,
  // hence "Town".
  for (const Case& c : {Case{{kHandled}, "Ville"},
                        {{kRefused}, "Town"},
                        {{kCutOff, kHandled}, "Ville"},
                        {{kCutOff, kCutOff, kRefused}, "Town"}}) {
    // Each case begins in English and with an empty queue, whatever the one before has left.
    Language::EnsureLanguageSettingsMatchThese(Languages::EnglishUS, Languages::EnglishUS, true);
    while (Outbox::Size() > 0) Outbox::Acknowledge(kHandled);
    Language::SetLanguage(LanguagePurpose::UI, Languages::French);
    for (int answer : c.answers) {
      // A record of the player that left the server before.
      Language::EnsureLanguageSettingsMatchThese(Languages::EnglishUS, Languages::EnglishUS, true);
      // The choice is still unanswered, so the older record must not undo it.
      EXPECT_EQ(Language::GetLanguage(LanguagePurpose::UI), Languages::French);
      EXPECT_EQ(Outbox::Acknowledge(answer), "ChangeLanguage");
    }
    EXPECT_EQ(StringTable::GetString(Strings::MENU_CITY), c.city);
  }
}

TEST_F(StringTableTest, LanguagesFollowThePlayerAndTheServer) {
  SetUpDevice("nl");
  Start();
  // The device's "nl" leads to English here.
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::UI), Languages::EnglishUS);
  int heard = 0;
  Language::OnLanguageChanged += {kNoOwner, [&] { ++heard; }};

  Language::SetLanguage(LanguagePurpose::UI, Languages::German);
  Language::SetChatTranslatedByDefault(false);
  // Two changes are waiting. The refusal of the first does not take German back, because the
  // second is still to be answered.
  EXPECT_EQ(Outbox::Acknowledge(1), "ChangeLanguage");
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::UI), Languages::German);
  EXPECT_EQ(heard, 0);
  EXPECT_EQ(Outbox::Acknowledge(0), "ChangeLanguage");
  // The handlers are called when the server accepts, not when the player chooses.
  EXPECT_EQ(heard, 1);
  // There are no German texts from the server yet, so they are asked for after the change.
  EXPECT_EQ(Outbox::Acknowledge(0), "StringsRequest");

  // The arguments are the language of the UI, that of the chat, and whether chat is translated.
  // These equal the present settings, so nobody is told; the next call changes only the chat
  // language and is heard.
  Language::EnsureLanguageSettingsMatchThese(Languages::German, Languages::EnglishUS, false);
  EXPECT_EQ(heard, 1);
  Language::EnsureLanguageSettingsMatchThese(Languages::German, Languages::Klingon, false);
  EXPECT_EQ(heard, 2);

  Restart();
  SetUpDevice("zh");
  Start();
  // The saved choice outranks the device, which now says "zh".
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::UI), Languages::German);
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::Chat), Languages::Klingon);
  EXPECT_FALSE(Language::IsChatTranslatedByDefault());
}

TEST_F(StringTableTest, ARowOfTheSettingsChoosesALanguage) {
  Start();
  SceneObject& object = SceneObject::NewRect("row");
  auto& row = object.Add<LanguageSettingEntryView>();
  row.LanguageToggle = object.Add<Toggle>();
  row.TitleText = object.Add<Text>();
  // A row's toggle starts switched on when its language is the one in use.
  row.SetupSetting({.language = Languages::EnglishUS, .name = "English"}, LanguagePurpose::UI, {});
  EXPECT_TRUE(*row.LanguageToggle->on);
  row.SetupSetting({.language = Languages::French, .name = "Français"}, LanguagePurpose::UI, {});
  EXPECT_FALSE(*row.LanguageToggle->on);
  EXPECT_EQ(*row.TitleText->text, "Français");
  // Filling the row sets the toggle as well, but that must not count as a choice and send a
  // request.
  EXPECT_EQ(Outbox::Size(), 0u);

  // Switching the toggle on sends the request, and a refusal switches it off again.
  row.LanguageToggle->on = true;
  EXPECT_EQ(Outbox::Acknowledge(1), "ChangeLanguage");
  EXPECT_FALSE(*row.LanguageToggle->on) << "the server has refused it";
  row.LanguageToggle->on = true;
  EXPECT_EQ(Outbox::Acknowledge(0), "ChangeLanguage");
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::UI), Languages::French);
}

TEST_F(StringTableTest, TheDeviceChoosesTheFirstChatLanguage) {
  Start();
  StandIns::Provide();
  Device::facts.language = "pl";
  Server::UpdateGameDefinitions definitions;
  // Two languages share the code "pl". The first, with chatTranslate set, is the one that must be
  // chosen.
  definitions.languages.push_back(
      {.language = Languages::Polish, .code = "pl", .chatTranslate = true});
  definitions.languages.push_back({.language = Languages::Welsh, .code = "pl"});
  // What the server has stored for somebody who never chose.
  Language::EnsureLanguageSettingsMatchThese(Languages::French, Languages::EnglishUS, true);
  GameServer4X::_onUpdateGameDefinitions(definitions);
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::Chat), Languages::Polish);
  // A device language that matches no definition leaves the earlier choice in place.
  Device::facts.language = "none";
  GameServer4X::_onUpdateGameDefinitions(definitions);
  EXPECT_EQ(Language::GetLanguage(LanguagePurpose::Chat), Languages::Polish);
}

TEST_F(StringTableTest, TextsArePutTogetherWhenTheyAreShown) {
  Start();
  using Text = OptionallyLocalisedString;
  // A parameter can be an id, a plain string or another text with parameters of its own.
  Text city(Strings::BUILDING_LEVEL, {Strings::MENU_CITY, "3"});
  struct Case {
    Text text;
    std::string shown;
  };
  // The nested city becomes "City, level 3" wherever {0} stands. A placeholder without a parameter
  // stays as written, as does a doubled brace without parameters. In the server's form
  // inStringTable decides: "MENU_CITY" is looked up, while "Castle" is taken literally.
  for (const Case& c : std::vector<Case>{
           {city, "City, level 3"},
           {Text("{0}; {0}; {1}", {city, "x"}), "City, level 3; City, level 3; x"},
           {Text("{0} {{"), "{0} {{"},
           {Text("{2}", {"x"}), "{2}"},
           {Text(Server::OptionallyLocalisedString{.content = "building_level",
           .inStringTable = true,
           .parameters = {{.content = "Castle"}, {.content = "MENU_CITY", .inStringTable = true}}}),
            "Castle, level City"},
       }) {
    EXPECT_EQ(c.text.ToString(), c.shown);
  }
  EXPECT_FALSE(Text(Strings::NONE).HasContent());
  EXPECT_FALSE(Text("").HasContent());
  // A single blank counts as content; only the empty string and NONE do not.
  EXPECT_TRUE(Text(" ").HasContent());

  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  // The id is looked up in the table that has just arrived, so the server's word appears.
  EXPECT_EQ(Text("{0}", {Strings::MENU_CITY}).ToString(), "Town");
}

TEST_F(StringTableTest, OnlyTagsOfTheGameCount) {
  using Text = OptionallyLocalisedString;
  // The size tag comes in as a plain string and must have no effect, so the size stays 20. The
  // bold tag of the format and the italic tag of the nested text do count.
  const Text news("<b>{0}</b> {1}", {"<size=999>Wulfric</size>", Text("<i>{0}</i>", {"won"})});
  bool isBold = false, isItalic = false;
  for (const LetterStyle& style : ReadRichText(news.ToString(), {.size = 20}).styles) {
    EXPECT_EQ(style.size, 20);
    isBold |= style.bold;
    isItalic |= style.italic;
  }
  // This also fails if no letters were read at all, when the loop would have checked nothing.
  EXPECT_TRUE(isBold && isItalic);
}

TEST_F(StringTableTest, NumbersReadAsInTheLanguage) {
  EXPECT_EQ(LanguageUtils::FormatNumber(1234.5, 2), "1,234.50");  // before there are texts
  Start();
  EXPECT_EQ(LanguageUtils::FormatNumber(1234567), "1,234,567");
  struct Case {
    double value;
    int decimals;
    std::string_view text;
  };
  // The unit is chosen before rounding: 999,999 is below a million, so it becomes 1,000K and not
  // 1M. With two decimals 1,239,000 is cut to 1.23M, and zeros at the end are dropped, as in 1.5M.
  // The case of 1.15M needs care, since 1.15 * 100 is 114.99999999999999 in a double and a bare
  // cut would give 1.14M.
  for (const Case& c : {Case{1'250'000, 2, "1.25M"},
                        {1'500'000, 2, "1.5M"},
                        {2'000'000, 2, "2M"},
                        {1'239'000, 2, "1.23M"},
                        {1'150'000, 2, "1.15M"},
                        {4'100'000, 2, "4.1M"},
                        {1'999'999, 0, "2M"},
                        {999'999, 0, "1,000K"},
                        {500, 1, "0.5K"},
                        {3e12, 1, "3,000B"},
                        {-2'500'000, 0, "-2,500K"}}) {
    EXPECT_EQ(LanguageUtils::FormatAbbreviated(c.value, c.decimals), c.text);
  }

  // The separators, the names of months and the patterns for units are texts too, so a table from
  // the server changes how numbers and dates read.
  GameServer4X::_onStringTable({.language = Languages::EnglishUS,
                                .strings = {{.id = "CULTURE_NUMBER_SEPARATOR", .content = "."},
                                            {.id = "CULTURE_NUMBER_DECIMAL", .content = ","},
                                            {.id = "MENU_MONTH_ABBREV_DEC", .content = "Dez"},
                                            {.id = "CULTURE_NUMBER_THOUSANDS", .content = "{0"}}});
  EXPECT_EQ(LanguageUtils::FormatNumber(1234.5, 1), "1.234,5");
  EXPECT_EQ(LanguageUtils::FormatAbbreviated(1500, 1), "{0");  // shown as it stands
  // The separators apply to N0; the plain {2} keeps its point.
  EXPECT_EQ(Format("{0:N0} of {1:N0}, {2}", 1234, 5678.0, 1.5), "1.234 of 5.678, 1.5");
  EXPECT_EQ(ToText(DateTime::Of(2030, 12, 24), "d. MMM yyyy"), "24. Dez 2030");
}

// Supplies the values that the label below reads by name.
class Level : public Component {
 public:
  int level = 7;
  Bindable<std::string> title{"Castle"};
};
// Makes the two fields reachable by name, as "label:Level.title" in the scene needs.
MEMBERS(Level, level, title)

TEST_F(StringTableTest, LabelsShowTheTextsOfTheMoment) {
  Start();
  // WriteContent() moves the content folder to the test's own, so Start() has to load the
  // program's texts before it. An argument names object, component and member; "Castle" and 7 fill
  // BUILDING_LEVEL.
  WriteContent("scenes/labels.json", R"({"objects": [{"name": "label", "rect": {}, "components": {
      "Level": {}, "Text": {}, "LocalisedUIString": { "identifier": "BUILDING_LEVEL",
        "sourceArguments": ["label:Level.title",
                            "label:Level.level"]}}}]})");
  ASSERT_EQ(Load("labels"), "");
  auto label = Scenes::FindAll<LocalisedUIString>()[0];
  Handle<Text> text = label->Object().Get<Text>();
  EXPECT_EQ(*text->text, "Castle, level 7");

  // The label renews itself on assignment, without a frame. MENU_CITY takes no arguments, so the
  // two that remain are logged, but the text still appears.
  label->identifier = Strings::MENU_CITY;
  EXPECT_EQ(*text->text, "City");
  EXPECT_THAT(logged,
              testing::ElementsAre(HasSubstr("'label' expects [0] arguments, but only [2]")));
  // With no arguments left over, the label fits its text when the new table renews it.
  label->sourceArguments.clear();
  GameServer4X::_onStringTable(Table(Languages::EnglishUS, "Town"));
  EXPECT_EQ(*text->text, "Town");
}

}  // namespace
