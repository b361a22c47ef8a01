#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/account/AccountNickname.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

// The chip that a dead character leaves: names its account and the killer.
class AuthenticatorChipComponent final : public MarkerComponent<AuthenticatorChipComponent> {
 public:
  ENGINE_TYPE(AuthenticatorChipComponent)

  struct KillerData {
    core::UniqueId AccountId;
    core::UniqueId WeaponTemplateId;

    friend bool operator==(const KillerData&, const KillerData&) = default;
  };

  // The component's state, as it is stored.
  struct CompressedKillerData {
    ENGINE_RECORD(CompressedKillerData)
    core::UniqueId Ai;   // account
    core::UniqueId Wti;  // template of the weapon
  };
  struct CompressedData {
    ENGINE_RECORD(CompressedData)
    int32_t Al = 0;  // level of the account
    core::UniqueId Ai;
    int32_t Bp = 0;  // part of the body
    std::optional<CompressedKillerData> K;
    std::optional<AccountNicknameCompressedData> N;
  };

  core::UniqueId AccountId;  // empty for a blank chip
  int32_t AccountLevel = 0;
  std::optional<AccountNickname> Nickname;
  int32_t BodyPart = -1;
  std::optional<KillerData> Killer;

  bool IsAccountLevelValid() const { return AccountLevel > 0; }
  void SetKillerData(const core::UniqueId& accountId, const core::UniqueId& weaponTemplateId) {
    Killer = KillerData{accountId, weaponTemplateId};
  }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
};

}  // namespace items
