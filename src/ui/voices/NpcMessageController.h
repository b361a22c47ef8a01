#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "meta/npcs/NpcBioData.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/input/ButtonScriptingEvents.h"
#include "ui/voices/NpcMessageView.h"

namespace core {
class EventManager;
}
namespace items {
enum class ErrorCodes : int32_t;
}
namespace meta {
class MessageFromNpcEventArgs;
}

namespace ui {

class UiManager;

// Shows messages from characters, and short messages without a sender, as one banner after the other. A text that is
// already waiting isn't added again.
class NpcMessageController final : public GenericController<NpcMessageView> {
 public:
  ENGINE_TYPE(NpcMessageController)
  // The priority of answers to what the player has just tried. They come at once; the banner that he was reading comes
  // again afterwards.
  static constexpr int32_t kAnswer = std::numeric_limits<int32_t>::max();

  void InjectFrom(engine::Scope& scope) override;
  // Quests can send messages before the player's character exists. After this call, they wait for InitializeFrom.
  void ListenAhead();
  // From now on, also shows the messages of quests and scripts. `skipFingerHintDelays` is called when the player taps a
  // banner while a finger hint is waiting: the next hint then appears at once.
  void InitializeFrom(std::function<void()> skipFingerHintDelays = {});
  // Stops all messages.
  void Shutdown();
  // Removes all messages that were sent so far.
  void Clear();
  // Shows the banners at the lower edge, for as long as a screen needs the place below the upper edge.
  void SetAtLowerEdge(bool value);
  // Lets all banners wait, the visible one included, for as long as the player reads something that needs the place.
  void SetWaiting(bool value);

  // `duration` is in seconds; below 0, the usual duration is used. A message is placed right behind the first waiting
  // message with a higher priority, or behind all messages.
  void ShowMessage(items::ErrorCodes errorCode, float duration, int32_t priority);
  void ShowMessage(const engine::LocalizedString& messageText, float duration, int32_t priority);
  // An empty id stands for no sender. Messages from unknown senders are dropped.
  void ShowMessage(const core::UniqueId& senderId, const engine::LocalizedString& messageText, float duration,
                   int32_t priority);
  void ShowMessage(const SpriteData& portrait, const engine::LocalizedString& messageText,
                   const engine::LocalizedString& senderName, float duration, int32_t priority);
  void ShowMessage(const meta::MessageFromNpcEventArgs& eventArgs);
  // Call it when a message without a sender isn't true any more: if it still waits, it is never shown.
  void Withdraw(const engine::LocalizedString& messageText);

 private:
  struct Message {
    engine::LocalizedString Name;
    engine::LocalizedString MessageText;
    SpriteData Portrait;
    int32_t Priority = 0;
    float ShowTime = 0;
    bool ShowOkButton = false;
    bool GuideOkButton = false;
    float BackgroundOpacity = 0;
    bool IsAnswer = false;  // to a press of the player
    bool IsPopup = false;   // has a dark background, and blocks all other input
    uint32_t Hash = 0;
    ButtonScriptingEvents::Configuration ButtonScriptingEventsConfiguration;
  };

  void Subscribe();
  // Returns null, and logs an error, for an unknown sender.
  const meta::NpcBioData* FindSender(const core::UniqueId& id) const;
  bool MessageAlreadyInQueue(uint32_t hash) const;
  void AddToQueue(Message message);
  void ShowNextMessage();
  void Place();
  void MessageSeen();

  std::string _defaultAtlasName;  // this and the next field name the picture for messages without a sender
  std::string _defaultIconName;
  float _defaultDuration = 2;  // seconds
  float _lowerEdgeDistance = 16;
  float _leftEdgeDistance = 400;  // at the lower edge: room for the buttons beside the message

  core::EventManager* _eventManager = nullptr;
  const meta::INpcBioDataRepository* _npcRepository = nullptr;
  UiManager* _uiManager = nullptr;
  NpcMessageViewData _viewData;
  bool _isWaiting = false;
  bool _isAtLowerEdge = false;
  engine::Vec2 _upperPosition;          // the template's
  std::vector<Message> _messagesQueue;  // the last message is the next one to show
  std::optional<Message> _currentMessage;
};

}  // namespace ui
