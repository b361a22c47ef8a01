/*
 * Checks how names written as "#Name" in design JSON are replaced by ids, and how localization
 * keys become text ids. The fixture writes a small set of design files to a temporary folder, and
 * each call of WithIds reads them through a new DesignNames. One test compares the resulting text,
 * the other the message of the error, including its line.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "core/data/DesignNames.h"
#include "engine/files/Files.h"
#include "engine/serial/Json.h"
#include "engine/testing/TemporaryFolder.h"

namespace core {

namespace {

// Design data with the ids ...01 to ...07, and the texts 11 to 13.
class DesignNamesTest : public testing::Test {
 protected:
  // The folders must exist before the files are written. The relative paths below reach the same
  // place as _folder.Path() only while that folder is the current one.
  DesignNamesTest() {
    for (const char* folder : {"/Repositories", "/Localization"})
      std::filesystem::create_directory(_folder.Path() + folder);
    // A name can come from an editor component, an alias or the key of a localized name. Guard is
    // also the name of a script, which makes it ambiguous on its own.
    engine::ReplaceFile("Repositories/items.json", R"([
      {"$type": "@Item", "_id": "00000000-0000-0000-0000-000000000001",
       "_components": [{"$type": "@EditorDataComponent", "Name": "Coins"}]},
      {"Id": "00000000-0000-0000-0000-000000000002", "Alias": "Guard"},
      {"_id": "00000000-0000-0000-0000-000000000007", "_components": [{"$type": "@BaseComponent", "_data":
       {"LocalizedName": {"TableReference": "Items", "TableEntryReference": "torso"}}}]}])");
    // Both scripts have a Position, so it needs the script's name or has to stand inside that
    // script.
    engine::ReplaceFile("Repositories/scripts.json", R"([
      {"Id": "00000000-0000-0000-0000-000000000003", "Name": "Calm",
       "Properties": [{"Id": "00000000-0000-0000-0000-000000000004", "Name": "Position"}]},
      {"Id": "00000000-0000-0000-0000-000000000005", "Name": "Guard",
       "Properties": [{"Id": "00000000-0000-0000-0000-000000000006", "Name": "Position"}]}])");
    // The doubled key and the entry without an id serve the error cases.
    engine::ReplaceFile("Localization/Items.json", R"({"entries": [
      {"id": 11, "key": "coins"}, {"id": 12, "key": "key"}, {"id": 13, "key": "key"},
      {"key": "new"}]})");
  }

  std::string WithIds(const std::string& json) const {
    return DesignNames(_folder.Path(), _folder.Path()).WithIds(json);
  }
  // The prefix lets a missing error show up in the comparison together with the text that was
  // produced.
  std::string ErrorOf(const std::string& json) const {
    try {
      return "no error: " + WithIds(json);
    } catch (const engine::JsonError& error) {
      return error.what();
    }
  }

  const engine::TemporaryFolder _folder;
};

}  // namespace

TEST_F(DesignNamesTest, ReplacesNamesByIds) {
  // A # counts only at the start of a string, in keys as well as values, so "1 # 2" stays. A file
  // or an owner before the slash picks one of several equal names. Inside the script ending in 5,
  // a bare #Position means its own property, ending in 6. The text key becomes the number 11 even
  // though its table is named after it.
  const struct {
    std::string json, expected;
  } cases[] = {
      {R"({"a\"#b": [ "#Coins" ]})", R"({"a\"#b": [ "00000000-0000-0000-0000-000000000001" ]})"},
      {R"(["#torso"])", R"(["00000000-0000-0000-0000-000000000007"])"},
      {R"({"#Coins": "1 # 2"})", R"({"00000000-0000-0000-0000-000000000001": "1 # 2"})"},
      {R"(["#items/Guard", "#scripts/Guard"])",
       R"(["00000000-0000-0000-0000-000000000002", "00000000-0000-0000-0000-000000000005"])"},
      {R"(["#Calm/Position"])", R"(["00000000-0000-0000-0000-000000000004"])"},
      {R"({"Id": "00000000-0000-0000-0000-000000000005", "Name": "Guard", "Nodes": ["#Position"]})",
       R"({"Id": "00000000-0000-0000-0000-000000000005", "Name": "Guard", "Nodes": ["00000000-0000-0000-0000-000000000006"]})"},
      {R"({"TableEntryReference": "coins", "TableReference": "Items"})",
       R"({"TableEntryReference": 11, "TableReference": "Items"})"},
  };
  // Compared as text, so spacing and the order of keys must survive the replacement.
  for (const auto& [json, expected] : cases) EXPECT_EQ(WithIds(json), expected);
}

TEST_F(DesignNamesTest, TellsWhichNameIsUnknownOrDoubled) {
  const struct {
    std::string json, error;
  } cases[] = {
      {"[\"#Coins\",\n \"#Coin\"]", "Nothing is named Coin (line 2)"},
      {"[\"#Guard\"]", "Several things are named Guard (line 1)"},
      {R"({"TableReference": "Items", "TableEntryReference": "coin"})", "No text of Items has the key coin (line 1)"},
      {R"({"TableReference": "Items", "TableEntryReference": "key"})",
       "Several texts of Items have the key key (line 1)"},
      {R"({"TableReference": "Items", "TableEntryReference": "new"})", "The text new of Items needs an id (line 1)"},
  };
  for (const auto& [json, error] : cases) EXPECT_EQ(ErrorOf(json), error);
}

}  // namespace core
