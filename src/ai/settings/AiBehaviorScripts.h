/*
 * Makes the behaviour trees of bots available by unique id from one JSON file, behind an interface
 * that users can depend on without knowing the file.
 */
#pragma once

#include "core/scripting/ScriptData.h"

namespace ai {

// The behaviour scripts of bots.
class IAiBehaviorScriptDataRepository
    : public core::IMultiObjectDataRepository<core::BehaviorTreeScriptData, core::UniqueId> {};

class AiBehaviorScriptDataRepository final
    : public core::MultiObjectDataRepository<core::BehaviorTreeScriptData, core::UniqueId,
                                             IAiBehaviorScriptDataRepository> {
 public:
  std::string_view FilePath() const override { return "ai_behavior_scripts.json"; }
};

}  // namespace ai
