#include "../ScreenFixture.h"
#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/rules/world/InteractionData.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Error.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/InteractionProgressController.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InteractionTracker.h"

namespace ui {

using battle::InteractionInfo;
using items::InteractionId;
using Action = battle::CharacterBase::Action;

namespace {

// A character that only works.
struct Worker final : battle::IHudDataProvider {
  std::optional<InteractionInfo> work;
  std::optional<Action> action;
  std::optional<InteractionInfo> TryGetInteractionInfo() const override { return work; }
  std::optional<Action> TryGetCharacterAction() const override { return action; }

  uint32_t GetPredictedTick() const override { return 0; }
  uint32_t GetInterpolationTick() const override { return 0; }
  core::UniqueId CharacterVisualTemplateId() const override { return {}; }
  engine::Vec3 GetOwnerPosition() const override { return {}; }
  const engine::Transform* GetOwnerTransform() const override { return nullptr; }
  bool IsCrouching() const override { return false; }
  bool IsAiming() const override { return false; }
  bool IsSprinting() const override { return false; }
  bool IsInAimDownSightMode() const override { return false; }
  bool IsDead() const override { return false; }
  bool IsEscaped() const override { return false; }
  const battle::ArmsStaminaState& GetArmsStaminaState() const override { throw engine::NotImplemented(); }
  const battle::LegsStaminaState& GetLegsStaminaState() const override { throw engine::NotImplemented(); }
  const items::IAttributesDataProvider& GetPlayerAttributesDataProvider() const override {
    throw engine::NotImplemented();
  }
  items::IHealthDataProvider& GetPlayerHealthDataProvider() override { throw engine::NotImplemented(); }
  engine::Vec3 GetAimPoint() const override { return {}; }
  bool HasObstacleWarning() const override { return false; }
  engine::Vec3 GetObstacleWarningPosition() const override { return {}; }
  bool IsAutoShootActive() const override { return false; }
  bool IsAutoShootBlockedByHipLimitedDistance() const override { return false; }
  bool IsAimAssistActive() const override { return false; }
  core::UniqueId GetActiveEquipmentId() const override { return {}; }
  core::UniqueId GetActiveThrowableId() const override { return {}; }
  bool IsFirstPersonAimDownSightSupported() const override { return false; }
  bool IsFireBlocked() const override { return false; }
  battle::HudActionsMask GetSupportedHudActions() const override { return {}; }
  bool IsReloading() const override { return false; }
  battle::ReloadingInfo GetReloadInfo() const override { return {}; }
  bool HasSpareAmmo(const items::Item&, const items::Equipment&) const override { return false; }
  items::WeaponFireMode GetFireMode() const override { return {}; }
  float GetConeOfFire() const override { return 0; }
  battle::WeaponGlowData GetWeaponGlowData() const override { return {}; }
  uint32_t GetLastDamageTick() const override { return 0; }
  engine::Vec3 GetLastDamageDirection() const override { return {}; }
  engine::Vec3 GetLastDamageSourcePosition() const override { return {}; }
  void GetRegisteredHits(std::vector<battle::HudRegisteredHitEvent>&) override {}
  void GetRegisteredKills(std::vector<battle::IsDeadEvent>&) override {}
  bool IsInteracting() const override { return work.has_value(); }
  items::ErrorCodes PopLastInteractionError() override { return {}; }
  engine::Entity GetInteractiveEntity() const override { return {}; }
  bool IsSupportEasyInteraction(engine::Entity) const override { return false; }
  battle::PositionProviderPtr TryGetAnchorPointForInteractionMark(engine::Entity) const override { return nullptr; }
  Actions GetActionsForInteractiveObjectInView() override { throw engine::NotImplemented(); }
  core::UniqueId GetInteractiveObjectItemId() const override { return {}; }
  core::UniqueId GetInteractiveObjectItemTemplateId() const override { return {}; }
  std::optional<core::UniqueId> TryGetCharacterInfo() const override { return {}; }
  std::optional<battle::HudDoorInfo> TryGetDoorInfo() const override { return {}; }
  std::optional<battle::HudInteractItemInfo> TryGetInteractItemInfo() const override { return {}; }
  std::optional<battle::HudPlaceItemsInfo> TryGetPlaceItemInfo() override { return {}; }
  std::optional<battle::HudLadderInfo> TryGetLadderInfo() const override { return {}; }
  std::optional<battle::ProcessInteractionInfo> TryGetStartCraftInfo() override { return {}; }
};

}  // namespace

TEST_F(ScreenTest, WorkIsShownWhereItBelongs) {
  battle::InteractionDataRepository interactions;
  const core::TypeResolver types;
  interactions.InitializeFrom(
      core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(interactions.Load(R"([{"Id": 1}, {"Id": 3}, {"Id": 8}, {"Id": 9}])"));
  auto& hud = Show<InGameHudController>("UI/Hud/Hud");
  auto& progress = Show<InteractionProgressController>("UI/Items/InteractionProgress");
  progress.SetVisible(false);
  int cancelled = 0;
  InteractionTracker tracker(hud, progress, interactions, [&] { ++cancelled; });
  Worker character;
  // The row of the work, and what the player sees of it.
  const auto update = [&](std::optional<InteractionId> work, std::optional<Action> action) {
    character.work.reset();
    character.action = action;
    if (work)
      character.work = {.InteractionDataId = static_cast<int32_t>(*work), .FullDuration = 5, .CanBeStopped = true};
    if (work == InteractionId::InspectDroppedItem) character.work->InteractableId = core::UniqueId::New();
    tracker.Update(character);
    std::string shown = tracker.CurrentData() ? std::to_string(tracker.CurrentData()->Id) : "";
    if (progress.IsVisible()) shown += " bar";
    if (!tracker.InspectedItemId().IsEmpty()) shown += " opened";
    if (tracker.IsStunned()) shown += " stunned";
    return shown;
  };
  using enum InteractionId;
  struct Tick {
    std::optional<InteractionId> work;
    std::optional<Action> action;
    const char* shown;
  };
  const Tick ticks[] = {{{}, {}, ""},
                        {Default, Action::PerformingInteraction, "1 bar"},
                        {Default, Action::PerformingInteraction, "1 bar"},
                        {{}, Action::None, ""},
                        {Repair, Action::PerformingContinuousOperation, "3"},  // in the button for repairs
                        {{}, Action::StunPerforming, " stunned"},
                        {InspectDroppedItem, Action::PerformingInteraction, "9 opened"},
                        {{}, Action::ClimbLadder, "8"},
                        {ClimbLadder, Action::ClimbLadder, "8"},
                        {{}, {}, ""}};
  for (size_t i = 0; i < std::size(ticks); ++i)
    EXPECT_EQ(update(ticks[i].work, ticks[i].action), ticks[i].shown) << "tick " << i;

  update(Default, Action::PerformingInteraction);
  progress.Object().FindBelow<ButtonController>()->Click();
  EXPECT_EQ(cancelled, 1);
  tracker.Reset();
  EXPECT_FALSE(progress.IsVisible() || tracker.IsStarted() || tracker.CurrentData()) << "the character is gone";
}

}  // namespace ui
