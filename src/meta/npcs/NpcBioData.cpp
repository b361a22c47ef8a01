/*
 * Describes the record of a character who speaks to the player, which NpcBioDataRepository finds
 * by its id.
 */
#include "meta/npcs/NpcBioData.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void NpcBioData::Describe(engine::TypeBuilder<NpcBioData>& t) {
  t.Field("Id", &NpcBioData::Id);
  t.Field("LocalizedName", &NpcBioData::LocalizedName);
  t.Field("LocalizedDescription", &NpcBioData::LocalizedDescription);
  t.Field("ShownAsQuestGiver", &NpcBioData::ShownAsQuestGiver);
  t.Field("QuestGiverDescription", &NpcBioData::QuestGiverDescription);
  t.Field("ShowOnMainScreen", &NpcBioData::ShowOnMainScreen);
  t.Field("Order", &NpcBioData::Order);
  t.Field("AtlasName", &NpcBioData::AtlasName);
  t.Field("AvatarName", &NpcBioData::AvatarName);
  // Refers to the bot by id instead of holding its data, as SpawnPointId does for the place.
  t.Field("BotPresetId", &NpcBioData::BotPresetId);
  t.Field("SpawnPointId", &NpcBioData::SpawnPointId);
}

}  // namespace meta
