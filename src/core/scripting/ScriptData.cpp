/*
 * Binds the members of the script records to the names they have in serialized data, so a changed
 * string no longer matches existing files, whereas a C++ member can be renamed freely.
 */
#include "core/scripting/ScriptData.h"

#include "engine/types/TypeBuilder.h"

namespace core {

void BehaviorTreeScriptData::Describe(engine::TypeBuilder<BehaviorTreeScriptData>& t) {
  t.TypeId("BehaviorTreeScriptData");
  t.Field("Id", &BehaviorTreeScriptData::Id);
  t.Field("Name", &BehaviorTreeScriptData::Name);
  t.Field("ForSubtree", &BehaviorTreeScriptData::ForSubtree);
  t.Field("Properties", &BehaviorTreeScriptData::Properties);
  t.Field("ExternalBlackboards", &BehaviorTreeScriptData::ExternalBlackboards);
  // The declared type is the abstract base, so the data has to name the concrete node class.
  t.Field("RootNode", &BehaviorTreeScriptData::RootNode);
}

void BehaviorScriptSettings::Describe(engine::TypeBuilder<BehaviorScriptSettings>& t) {
  t.TypeId("BehaviorScriptSettings");
  t.Field("ScriptId", &BehaviorScriptSettings::ScriptId);
  t.Field("BlackboardProperties", &BehaviorScriptSettings::BlackboardProperties);
}

}  // namespace core
