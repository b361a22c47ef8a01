/*
 * Describes the two records that carry missions to a client, with the list record holding the
 * mission record as its elements.
 */
#include "meta/missions/MissionDto.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void MissionDto::Describe(engine::TypeBuilder<MissionDto>& t) {
  t.Field("Id", &MissionDto::Id);
  t.Field("TemplateId", &MissionDto::TemplateId);
  t.Field("CreatedAtUtc", &MissionDto::CreatedAtUtc);
  t.Field("WillBeExpiredAtUtc", &MissionDto::WillBeExpiredAtUtc);
  // This field and the other optional ones are described like the rest; an empty optional says
  // that the value doesn't apply, which differs from a zero price or an empty list.
  t.Field("InsuredItemsPrice", &MissionDto::InsuredItemsPrice);
  t.Field("StartedAtUtc", &MissionDto::StartedAtUtc);
  t.Field("WillBeDoneAtUtc", &MissionDto::WillBeDoneAtUtc);
  t.Field("DeletedItemIds", &MissionDto::DeletedItemIds);
  t.Field("ChangedItemDtos", &MissionDto::ChangedItemDtos);
  t.Field("MapName", &MissionDto::MapName);
  t.Field("InsuredItems", &MissionDto::InsuredItems);
}

void GetMissionsResultDto::Describe(engine::TypeBuilder<GetMissionsResultDto>& t) {
  // The elements are MissionDto records, so a field added to the description above also becomes
  // part of this result.
  t.Field("Missions", &GetMissionsResultDto::Missions);
  t.Field("CurrentUnitsCount", &GetMissionsResultDto::CurrentUnitsCount);
  t.Field("MaxUnitsCount", &GetMissionsResultDto::MaxUnitsCount);
}

}  // namespace meta
