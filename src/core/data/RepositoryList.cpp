/*
 * Registers this library's repositories in a scope, and adds placeholders for files named in a
 * table. RegisterRepositories adds repository classes under the interfaces that services request.
 * AddRest walks kDataFiles and registers an UnreadDataFile for each name that _files accepts. Such
 * a placeholder is loaded like a real repository, but it only checks that the JSON parses and has
 * the expected root, and keeps none of the data.
 */
#include "core/data/RepositoryList.h"

#include <memory>
#include <ostream>
#include <utility>

#include "core/data/NamedIdsScopeRepository.h"
#include "core/prefs/LayoutSettings.h"
#include "core/scripting/ScriptData.h"
#include "engine/log/Log.h"
#include "engine/serial/JsonTree.h"

namespace core {

namespace {

struct DataFile {
  std::string_view name;
  // The expected root of the JSON text: true for a list, false for a single object.
  bool isList;
};

// The placeholders keep references to these elements, so the table must have static storage. The
// flag has to match the file: with true for skills.json, a text of {} fails to load.
constexpr DataFile kDataFiles[] = {
    {"ai_behavior_scripts.json", true},
    {"ai_settings.json", true},
    {"ai_sounds_settings.json", true},
    {"ai_weapons_settings.json", true},
    {"attributes.json", true},
    {"attributes_modifications.json", true},
    {"battle_session_cheats_settings.json", false},
    {"blackboard_properties.json", true},
    {"bot_equipment_presets.json", true},
    {"bot_presets.json", true},
    {"bot_random_by_criteria_settings.json", true},
    {"bot_spawn_points.json", true},
    {"character_animation_settings.json", false},
    {"cheat_operations.json", true},
    {"craft_recipes.json", true},
    {"death_gifts.json", true},
    {"default_equipment.json", true},
    {"default_inventory.json", false},
    {"demo_equipment.json", false},
    {"demo_inventory.json", false},
    {"dropped_item_spawn_point_groups.json", false},
    {"dropped_item_spawn_points.json", true},
    {"dynamic_quests_pool.json", true},
    {"dynamic_quests_settings.json", false},
    {"equipment_settings.json", true},
    {"event_calendar_templates.json", true},
    {"game_behavior_scripts.json", true},
    {"gameplay_constants.json", false},
    {"interactions.json", true},
    {"item_presets.json", true},
    {"item_spawn_point_groups.json", false},
    {"item_spawn_points.json", true},
    {"item_statuses.json", true},
    {"item_templates.json", true},
    {"layout_presets.json", true},
    {"level_progress_settings.json", false},
    {"maps_settings.json", true},
    {"market_configuration.json", false},
    {"matchmaking_map_settings.json", true},
    {"mission_templates.json", true},
    {"named_ids.json", true},
    {"npc_bios.json", true},
    {"offline_account_equipment.json", false},
    {"offline_account_inventory.json", false},
    {"payment_service_configurations.json", true},
    {"presets.json", true},
    {"projectiles.json", true},
    {"quests.json", true},
    {"random_by_criteria_settings.json", true},
    {"scriptable_culling_group.json", true},
    {"settings_collection.json", false},
    {"shelter_module_foundations.json", true},
    {"shelter_modules.json", true},
    {"shop_random_by_criteria_settings.json", true},
    {"shop_templates.json", true},
    {"skills.json", true},
    {"social_buttons.json", true},
    {"sounds.json", true},
    {"start_account_equipment.json", false},
    {"tab_bar_configurations.json", true},
    {"tutorial_account_equipment.json", false},
    {"unclassified_game_parameters.json", false},
    {"weapon_animation_settings.json", false},
};

// Stands for a file whose rows have no classes yet.
class UnreadDataFile final : public ILoadableRepository {
 public:
  explicit UnreadDataFile(const DataFile& file) : _file(file) {}

  std::string_view FilePath() const override { return _file.name; }
  // The serializer isn't needed, because Load creates no row objects.
  void InitializeFrom(const JsonAbstractionSerializer&) override {}
  // Parses the text into a temporary tree and compares its root with isList. Neither the tree nor
  // the hash is kept.
  bool Load(std::string_view text, std::optional<Hash>) override {
    static const engine::Logger kLog = engine::Logger::Get("UnreadDataFile");
    try {
      using Kind = engine::JsonNode::Kind;
      const engine::JsonTree tree(text);
      // A wrong root is raised as a JsonError, so it takes the same path as broken syntax: a log
      // entry and false. Exceptions of other types pass through to the caller.
      if (tree.Root().GetKind() != (_file.isList ? Kind::List : Kind::Object))
        throw engine::JsonError(_file.isList ? "a list is expected" : "an object is expected");
      return true;
    } catch (const engine::JsonError& error) {
      kLog.Error(error, "Can't load {FileName}", _file.name);
      return false;
    }
  }
  // No data is held, so nothing is written to the stream and the result says so.
  bool Save(std::ostream&) const override { return false; }
  bool IsMultiObject() const override { return _file.isList; }
  bool IsInUse() const override { return false; }
  std::optional<Hash> GetDataHash() const override { return std::nullopt; }

 private:
  const DataFile& _file;
};

}  // namespace

void RepositoryList::AddRest() {
  // The factory may run after this loop has ended. Capturing file by reference still works,
  // because it refers to the array element and not to a copy in the loop.
  for (const DataFile& file : kDataFiles)
    if (_files.Add(std::string(file.name)))
      _builder.Make<UnreadDataFile>([&file](engine::Scope&) { return std::make_unique<UnreadDataFile>(file); })
          .OnlyAs<ILoadableRepository>();
}

// Each call names the class first and then its interface. RepositoryList::Add also registers the
// class as ILoadableRepository, through which the loader finds it.
void RegisterRepositories(RepositoryList& repositories) {
  repositories.Add<BlackboardDataRepository, IBlackboardDataRepository>();
  repositories.Add<GameBehaviorScriptDataRepository, IGameBehaviorScriptDataRepository>();
  repositories.Add<LayoutPresetRepository, ILayoutPresetRepository>();
  repositories.Add<NamedIdsScopeRepository, INamedIdsScopeRepository>();
}

}  // namespace core
