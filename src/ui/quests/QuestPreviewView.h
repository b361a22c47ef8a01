#pragma once

#include <functional>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/ui/PointerEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/messages/QuestNotification.h"
#include "ui/framework/data/PropertyValues.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedString;
class LocalizedText;
class SequencePlayer;
}  // namespace engine

namespace ui {

class AssetImageController;

// A quest in a list: the person who gives it, its name, and a sign if the quest has an alert. A tap selects it.
class QuestPreviewView final : public BaseView, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(QuestPreviewView)
  // The look of the entry.
  enum class State {
    Available = 0,
    AvailableSelected = 1,
    InProgress = 2,
    InProgressSelected = 3,
    ReadyToGiveReward = 4,
    ReadyToGiveRewardSelected = 5,
    Completed = 6,
    CompletedSelected = 7
  };
  using OnClickHandler = std::function<void(QuestPreviewView& preview)>;

  core::UniqueId QuestId;  // the id of the quest's data if the quest isn't running
  core::UniqueId QuestDataId;

  void SetQuestGiverImageData(const SpriteData& image) const;
  void SetName(const engine::LocalizedString& name) const;
  void SetDescription(const std::optional<engine::LocalizedString>& description) const;
  void SetQuestState(meta::QuestState state);
  meta::QuestState GetQuestState() const { return _questState; }
  void SetSelected(bool selected);
  bool IsSelected() const { return _isSelected; }
  // Selected and completed quests never show the sign.
  void SetAlertVisible(bool value, meta::QuestNotificationType alertType);
  void SetGuidelineVisible(bool value) const;
  void SetOnClickHandler(OnClickHandler onQuestClick) { _onQuestClick = std::move(onQuestClick); }
  static State GetViewState(meta::QuestState questState, bool isSelected);

  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  void UpdateViewState();
  void UpdateAlert(bool withAnimation);

  engine::Ref<engine::LocalizedText> _nameLocalizeEvent;
  engine::Ref<engine::LocalizedText> _descriptionLocalizeEvent;
  engine::Ref<AssetImageController> _npcImage;
  engine::Ref<BaseView> _alertView;
  engine::Ref<BaseView> _guidelineView;
  GenericSwitcher<meta::QuestNotificationType> _alertViewSwitcher;
  engine::Ref<engine::SequencePlayer> _alertAnimation;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;

  meta::QuestState _questState = meta::QuestState::Unavailable;
  bool _isSelected = false;
  bool _hasAlert = false;
  meta::QuestNotificationType _alertType = meta::QuestNotificationType::Max;
  OnClickHandler _onQuestClick;
};
void Describe(engine::TypeBuilder<QuestPreviewView::State>& t);

}  // namespace ui
