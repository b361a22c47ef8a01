#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace battle {

// What stands over the picture of the shelter. ShelterHudController fills it.
class ShelterHudView final : public engine::Component {
 public:
  ENGINE_TYPE(ShelterHudView)

  void SetAccount(std::string text) const;
  void SetQuests(std::string text) const;
  void SetMessage(std::string text) const;  // below the button
  void SetPlayButton(std::string text, bool interactable) const;
  engine::Button* PlayButton() const;  // may be null

 private:
  engine::Ref<engine::Label> _accountText;
  engine::Ref<engine::Label> _questsText;
  engine::Ref<engine::Label> _messageText;
  engine::Ref<engine::Label> _playButtonText;
  engine::Ref<engine::Button> _playButton;
};

}  // namespace battle
