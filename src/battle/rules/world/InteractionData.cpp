/*
 * Describes the fields of an interaction row by name and looks rows up by kind, with a fallback
 * for kinds that have no row.
 */
#include "battle/rules/world/InteractionData.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

// A field that isn't listed here is unknown to the type description, so a new member of
// InteractionData needs its own line.
void InteractionData::Describe(engine::TypeBuilder<InteractionData>& t) {
  t.Field("Id", &InteractionData::Id);
  t.Field("Alias", &InteractionData::Alias);
  t.Field("AnimationType", &InteractionData::AnimationType);
  t.Field("HideInteractionView", &InteractionData::HideInteractionView);
  t.Field("ShowVisualDuringInteraction", &InteractionData::ShowVisualDuringInteraction);
  t.Field("UseFixedItemTemplate", &InteractionData::UseFixedItemTemplate);
  t.Field("FixedItemTemplateId", &InteractionData::FixedItemTemplateId);
  t.Field("CanShowFullScreenViews", &InteractionData::CanShowFullScreenViews);
  t.Field("BlockedAbilities", &InteractionData::BlockedAbilities);
  t.Field("AllowRotation", &InteractionData::AllowRotation);
  t.Field("CameraAngleRestrictionDuringInteraction", &InteractionData::CameraAngleRestrictionDuringInteraction);
  t.Field("LocalizedName", &InteractionData::LocalizedName);
  t.Field("LocalizedProgressLabel", &InteractionData::LocalizedProgressLabel);
  t.Field("LocalizedActionsBlockedNotification", &InteractionData::LocalizedActionsBlockedNotification);
}

const InteractionData& InteractionDataRepository::GetDataOrDefault(items::InteractionId id) const {
  const InteractionData* data = TryGetData(static_cast<int32_t>(id));
  // The fallback isn't checked here: the data has to hold a row for InteractionId::Default, since
  // a returned reference can't tell the caller that it is missing.
  return data ? *data : GetData(static_cast<int32_t>(items::InteractionId::Default));
}

}  // namespace battle
