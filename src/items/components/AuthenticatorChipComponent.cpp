/*
 * Packs the state of an authenticator chip into one compact record of the item's additional data
 * and unpacks it again. CreateDto and ApplyDto mirror each other and share the two keys below, so
 * a new member needs a place in both and in the record.
 */
#include "items/components/AuthenticatorChipComponent.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "AuthenticatorChipComponent";
static constexpr std::string_view kCompressedData = "CompressedData";

void AuthenticatorChipComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // Filled by position: the level comes before the account, unlike in the component. The killer
  // and nickname start out empty and are set just when the chip has them.
  CompressedData state{AccountLevel, AccountId, BodyPart, {}, {}};
  if (Killer) state.K = CompressedKillerData{Killer->AccountId, Killer->WeaponTemplateId};
  if (Nickname) state.N = Nickname->GetCompressed();
  data.TryAddRecord(kOwnerId, kCompressedData, std::move(state));
}

void AuthenticatorChipComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // Stands in for a missing record, so that every member is still overwritten and nothing remains
  // from an earlier state.
  static const CompressedData blank;
  const auto* stored = data.TryGetRecord<CompressedData>(kOwnerId, kCompressedData);
  const CompressedData& state = stored ? *stored : blank;
  AccountId = state.Ai;
  AccountLevel = state.Al;
  BodyPart = state.Bp;
  // An absent killer clears the one set before.
  Killer = state.K ? std::optional(KillerData{state.K->Ai, state.K->Wti}) : std::nullopt;
  Nickname = state.N ? std::optional(state.N->GetUncompressed()) : std::nullopt;
}

void AuthenticatorChipComponent::CompressedKillerData::Describe(engine::TypeBuilder<CompressedKillerData>& t) {
  t.TypeId("CompressedKillerData");
  t.Field("Ai", &CompressedKillerData::Ai).Key(0);
  t.Field("Wti", &CompressedKillerData::Wti).Key(1);
}

void AuthenticatorChipComponent::CompressedData::Describe(engine::TypeBuilder<CompressedData>& t) {
  t.TypeId("CompressedData").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
  // The keys number the fields of the stored form; renumbering them would change its layout.
  t.Field("Al", &CompressedData::Al).Key(0);
  t.Field("Ai", &CompressedData::Ai).Key(1);
  t.Field("Bp", &CompressedData::Bp).Key(2);
  t.Field("K", &CompressedData::K).Key(3);
  t.Field("N", &CompressedData::N).Key(4);
}

void AuthenticatorChipComponent::Describe(engine::TypeBuilder<AuthenticatorChipComponent>& t) {
  // No fields here: the chip's state travels through CreateDto and ApplyDto.
  t.TypeId("AuthenticatorChipComponent").Base<AbstractItemComponent>();
}

}  // namespace items
