/*
 * Checks how localized texts are looked up, filled with values and kept up to date. A
 * LocalizedString names a table and an entry and takes its values from its own variables, its
 * arguments, the global group or other entries. The tables and the selected language are shared by
 * the process, so a change of language reaches strings that already exist.
 */
#include "engine/files/Files.h"
#include "engine/locale/LocalizedString.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {
namespace {

// The process reads its text tables only once, so all tests share these tables.
class LocalizedStrings : public testing::Test {
 protected:
  // The files must be in place before Initialize reads the settings, and Preload comes last
  // because it needs the initialized tables.
  static void SetUpTestSuite() {
    // Static, so the folder stays until the program ends, as the tables do.
    static const TemporaryFolder folder;
    ReplaceFile("Localization/settings.json", R"({
      "languages": [{"code": "en", "culture": "en-US"}, {"code": "ru", "culture": "ru-RU", "fallback": "en"}],
      "groups": [{"name": "global", "variables": [{"name": "level", "kind": "int"}]}]})");
    // Some entries are odd on purpose: "closes" lacks a Russian text and falls back to English,
    // and "loop" refers to itself.
    ReplaceFile("Localization/Shop.json", R"({"entries": [
      {"id": 1, "key": "opens", "texts": {"en": "Opens in {time}", "ru": "Через {time}"}},
      {"id": 2, "key": "closes", "texts": {"en": "<b>Closes</b> in {time}"}},
      {"id": 3, "key": "formats", "texts": {"en": "{0:kilo} {1:kilo} {2:N0} {{x}} {global.level:000} {nobody}"}},
      {"id": 4, "key": "hours", "texts": {"en": "{0:plural:{} hour|{} hours}", "ru": "{0:plural:{} час|{} часа|{} часов}"}},
      {"id": 5, "key": "outer", "texts": {"en": "{link.Shop.loop}, {item}"}},
      {"id": 6, "key": "loop", "texts": {"en": "{link.Shop.loop}"}}]})");
    SetPackagedFolder(folder.Path());
    Await(StringTables::Shared().Initialize());
    Await(StringTables::Shared().Preload("Shop"));
  }
  // Back to English, the first language, because the next test sees the same tables.
  void TearDown() override { StringTables::Shared().Select(0); }

  static std::string TextOf(const char* key, std::vector<SmartValue> arguments) {
    LocalizedString text("Shop", key);
    text.SetArguments(std::move(arguments));
    return text.Text();
  }
};

// One listener adds 1 and the other 10, so 11 proves that both ran exactly once and 22 that both
// ran once more. The second one is also told of the new language, though its text stays English.
TEST_F(LocalizedStrings, ChangeWithTheirVariablesAndTheLanguage) {
  const auto time = std::make_shared<StringVariable>("1:00");
  LocalizedString opens("Shop", 1), closes("Shop", "closes");
  int changes = 0;
  opens.Variables().Set("time", time);
  closes.Variables().Set("time", time);
  const Subscription watching[] = {opens.OnChanged([&] { ++changes; }), closes.OnChanged([&] { changes += 10; })};
  time->Set("0:59");
  EXPECT_EQ(changes, 11);
  EXPECT_EQ(opens.Text() + "|" + closes.Text(), "Opens in 0:59|<b>Closes</b> in 0:59");
  StringTables::Shared().Select(1);
  EXPECT_EQ(changes, 22);
  EXPECT_EQ(opens.Text() + "|" + closes.Text(), "Через 0:59|<b>Closes</b> in 0:59");

  LocalizedString copy = opens;
  EXPECT_EQ(copy.Hash(), opens.Hash());
  // Replaces the variable in the copy alone. The original keeps its hash, and its listener isn't
  // called.
  copy.Variables().Set("time", std::make_shared<StringVariable>("never"));
  EXPECT_NE(copy.Hash(), opens.Hash());
  EXPECT_EQ(changes, 22);
}

TEST_F(LocalizedStrings, FormatTheirHoles) {
  LogCapture log;
  StringTables::Shared().Group("global")->Find<IntVariable>("level")->Set(7);
  // The second round gives the same text but must not log the unknown hole again.
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(TextOf("formats", {int64_t{12345}, 5000, 1234567}), "12 5000 1,234,567 {x} 007 {nobody}");
  EXPECT_EQ(log.Count(LogLevel::Error, "{nobody}"), 1) << log.Text();
  // English has two forms, so 21 and 1.5 both take the second. Russian has three: 21 takes the
  // first, 3 the second and 12 the third, as 11 to 14 don't follow their last digit.
  EXPECT_EQ(TextOf("hours", {1}) + TextOf("hours", {21}) + TextOf("hours", {1.5f}), "1 hour21 hours1.5 hours");
  StringTables::Shared().Select(1);
  EXPECT_EQ(TextOf("hours", {21}) + TextOf("hours", {12}) + TextOf("hours", {3}), "21 час12 часов3 часа");
}

// The reference that would never end stays in the text as a hole, and a missing entry shows its
// table and key. The error count covers both reads.
TEST_F(LocalizedStrings, StopEndlessReferences) {
  LogCapture log;
  LocalizedString outer("Shop", "outer");
  outer.Variables().Set("item", std::make_shared<LocalizedString>("Shop", "missing"));
  EXPECT_EQ(outer.Text(), "{link.Shop.loop}, Shop/missing");
  EXPECT_EQ(outer.Text(), "{link.Shop.loop}, Shop/missing");
  EXPECT_EQ(log.Count(LogLevel::Error), 2) << log.Text();
  EXPECT_EQ(LocalizedString().Text(), "");
}

}  // namespace
}  // namespace engine
