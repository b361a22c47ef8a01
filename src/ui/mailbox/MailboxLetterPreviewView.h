#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Time.h"
#include "engine/ui/PointerEvents.h"
#include "meta/npcs/NpcBioData.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Image;
class Label;
class LocalizedText;
class Sprite;
}  // namespace engine
namespace items {
struct Letter;
}

namespace ui {

class AbstractSwitcher;

// A letter in the list: its sender, whether it contains items, and the time until it expires.
class MailboxLetterPreviewView final : public BaseView, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(MailboxLetterPreviewView)

  enum class State {
    Normal = 0,
    NormalWithAlert = 1,
    Selected = 2,
    SelectedWithAlert = 3,
    SelectedInTrash = 4,
    NormalInTrash = 5,
    SelectedInTrashWithAlert = 6,
    NormalInTrashWithAlert = 7
  };
  using LetterClick = std::function<void(const core::UniqueId& letterId)>;

  void InitializeFrom(const items::Letter& letter, const meta::INpcBioDataRepository& npcBioRepository,
                      LetterClick onLetterClick);
  // Shows the letter's current state and the time that is left.
  void UpdateView(const items::Letter& letter, bool isOpened);
  void SetClosed();
  void SetGuidelineVisible(bool value) const;
  bool IsOpened() const { return _isOpened; }

  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  void SetDeleteTime(std::optional<engine::UtcTime> deleteTime) const;
  void UpdateState() const;
  const engine::AssetRef<engine::Sprite>& Icon() const;

  UiStyleGroupConfig<State> _stateStyleController;
  engine::Ref<engine::LocalizedText> _sender;  // the texts of the same label
  engine::Ref<engine::Label> _senderLabel;
  engine::Ref<engine::Label> _messageLabel;               // shows the time that is left
  std::string _timerFormat = R"(dd\:hh\:mm)";             // formats have the syntax of engine::FormatDuration
  engine::Ref<AbstractSwitcher> _deleteTimeIconSwitcher;  // for the loss of the rewards, or of the letter
  engine::Ref<BaseView> _guidelineView;
  engine::Ref<engine::Image> _iconImage;
  engine::AssetRef<engine::Sprite> _rewardIcon;
  engine::AssetRef<engine::Sprite> _rewardEmptyIcon;
  engine::AssetRef<engine::Sprite> _newMessageIcon;
  engine::AssetRef<engine::Sprite> _messageIcon;

  core::UniqueId _letterId;
  bool _isOpened = false;
  bool _isRead = false;
  bool _hasReward = false;
  bool _wasReward = false;
  bool _intactReward = false;
  bool _isDelete = false;  // the letter is in the trash
  LetterClick _onLetterClick;
};
void Describe(engine::TypeBuilder<MailboxLetterPreviewView::State>& t);

}  // namespace ui
