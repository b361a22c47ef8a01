/*
 * Shows messages one at a time and keeps the others in a queue whose back is the next to be shown.
 * Events and the ShowMessage overloads both end in AddToQueue; ShowNextMessage moves a message
 * from the queue to _currentMessage and publishes it through _viewData, and MessageSeen, which the
 * view gets as a callback, goes on to the next. While _isWaiting is set, nothing new is shown.
 * InjectFrom has to run first, then ListenAhead or InitializeFrom starts listening, and Shutdown
 * ends it.
 */
#include "ui/voices/NpcMessageController.h"

#include <algorithm>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("NpcMessageController");

static engine::LocalizedString NameOf(const meta::NpcBioData& speaker) {
  return core::LocalizationUtils::CreateLocalizedString(speaker.LocalizedName);
}

void NpcMessageController::Describe(engine::TypeBuilder<NpcMessageController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &NpcMessageController::_view);
  t.Field("_defaultAtlasName", &NpcMessageController::_defaultAtlasName);
  t.Field("_defaultIconName", &NpcMessageController::_defaultIconName);
  t.Field("_defaultDuration", &NpcMessageController::_defaultDuration);
  t.Field("_lowerEdgeDistance", &NpcMessageController::_lowerEdgeDistance);
  t.Field("_leftEdgeDistance", &NpcMessageController::_leftEdgeDistance);
}

void NpcMessageController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _npcRepository, _uiManager);
  // Read once, before Place can move the object, because Place needs this position to bring it
  // back from the lower edge.
  _upperPosition = engine::RectTransform::Of(Object())->AnchoredPosition();
  _viewData.MessageSeen = [this] { MessageSeen(); };
  View().Bind(_viewData);
}

// Collects messages before the screen is ready for them: they wait in the queue until
// InitializeFrom calls SetWaiting(false). Answers are the exception, as AddToQueue drops them
// while waiting.
void NpcMessageController::ListenAhead() {
  _isWaiting = true;
  Subscribe();
}

void NpcMessageController::InitializeFrom(std::function<void()> skipFingerHintDelays) {
  // An empty function keeps the hint callback that was set before. The assignment comes before
  // SetWaiting, which may show a message at once.
  if (skipFingerHintDelays) _viewData.ShowFingerHint = std::move(skipFingerHintDelays);
  Subscribe();
  SetWaiting(false);
}

void NpcMessageController::Subscribe() {
  // ListenAhead and InitializeFrom both come here, so the earlier handlers are removed first;
  // otherwise each event would be handled twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<core::CleanMessagesFromNpc>([this](const auto&) { Clear(); }, this);
  _eventManager->Subscribe<meta::MessageFromNpcEventArgs>([this](const auto& eventArgs) { ShowMessage(eventArgs); },
                                                          this);
}

void NpcMessageController::Shutdown() {
  // Without an event manager, InjectFrom has not run, and there is nothing to undo.
  if (!_eventManager) return;
  _eventManager->UnsubscribeByKey(this);
  // A function that does nothing, rather than an empty one, keeps ShowFingerHint callable and
  // releases what the old one had captured.
  _viewData.ShowFingerHint = [] {};
  Clear();
}

// Drops messages without sending their closing events, unlike MessageSeen. _isWaiting stays as it
// is.
void NpcMessageController::Clear() {
  _messagesQueue.clear();
  _currentMessage.reset();
  _viewData.Visible.OnNext(false);
}

void NpcMessageController::SetWaiting(bool value) {
  _isWaiting = value;
  if (!value) {
    // A message that is already on the screen is left alone; MessageSeen will fetch the next one.
    if (!_viewData.Visible.Value()) ShowNextMessage();
  } else if (_currentMessage) {
    // An answer belongs to its moment, and has been seen.
    if (!_currentMessage->IsAnswer) _messagesQueue.push_back(std::move(*_currentMessage));
    // Moving the message out leaves the optional filled, so it has to be emptied explicitly. The
    // message went to the back of the queue and is therefore first in line when waiting ends,
    // unless something is put behind it meanwhile.
    _currentMessage.reset();
    _viewData.Visible.OnNext(false);
  }
}

void NpcMessageController::SetAtLowerEdge(bool value) {
  _isAtLowerEdge = value;
  Place();
}

void NpcMessageController::Place() {
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  // Anchor and pivot share one point, the middle of the lower or upper edge. They are set before
  // the position, which is measured from the anchors.
  const engine::Vec2 edge{0.5f, _isAtLowerEdge ? 0.0f : 1.0f};
  rect.SetAnchors(edge);
  rect.SetPivot(edge);
  if (!_isAtLowerEdge) return rect.SetAnchoredPosition(_upperPosition);
  // The free space on the left if the box were centred. It moves right only as far as the left
  // distance demands: with a parent 1000 wide and a box of 600, left is 200, so a distance of 250
  // shifts it by 50, while 150 gives -50, which becomes 0 and keeps it centred.
  const float left = (rect.ParentRect()->Size().x - rect.Size().x) / 2;
  rect.SetAnchoredPosition({std::max(_leftEdgeDistance - left, 0.0f), _lowerEdgeDistance});
}

// --- Messages

void NpcMessageController::ShowMessage(items::ErrorCodes errorCode, float duration, int32_t priority) {
  const battle::MessageBoxConfiguration& message =
      battle::LocalizationConstantsAsset::Instance()->GetMessageForErrorCodeNotNull(errorCode);
  // An error code whose configuration is empty shows nothing.
  if (!message.IsEmpty()) ShowMessage(message.Message, duration, priority);
}

void NpcMessageController::ShowMessage(const engine::LocalizedString& messageText, float duration, int32_t priority) {
  ShowMessage({_defaultAtlasName, _defaultIconName}, messageText, {}, duration, priority);
}

// An empty id is allowed and gives the default portrait without a name. An id that is not empty
// but unknown is logged, and the message is dropped.
void NpcMessageController::ShowMessage(const core::UniqueId& senderId, const engine::LocalizedString& messageText,
                                       float duration, int32_t priority) {
  if (senderId.IsEmpty()) return ShowMessage(messageText, duration, priority);
  if (const meta::NpcBioData* sender = FindSender(senderId))
    ShowMessage({sender->AtlasName, sender->AvatarName}, messageText, NameOf(*sender), duration, priority);
}

// A negative duration selects the default one, while 0 is kept. The hash covers the text alone, so
// the same text with another portrait or name counts as a duplicate.
void NpcMessageController::ShowMessage(const SpriteData& portrait, const engine::LocalizedString& messageText,
                                       const engine::LocalizedString& senderName, float duration, int32_t priority) {
  AddToQueue({.Name = senderName,
              .MessageText = messageText,
              .Portrait = portrait,
              .Priority = priority,
              .ShowTime = duration < 0 ? _defaultDuration : duration,
              .Hash = messageText.Hash()});
}

// Here the sender's id is mixed into the hash, so the same text from two senders normally counts
// as two messages.
void NpcMessageController::ShowMessage(const meta::MessageFromNpcEventArgs& eventArgs) {
  const meta::NpcBioData* sender = FindSender(eventArgs.SenderId);
  if (!sender) return;
  const engine::LocalizedString text = core::LocalizationUtils::CreateLocalizedString(eventArgs.Message);
  AddToQueue({.Name = NameOf(*sender),
              .MessageText = text,
              .Portrait = {sender->AtlasName, sender->AvatarName},
              .Priority = eventArgs.Priority,
              .ShowTime = eventArgs.ShowTime,
              .ShowOkButton = eventArgs.ShowOkButton,
              .GuideOkButton = eventArgs.GuideOkButton,
              .BackgroundOpacity = eventArgs.BackgroundOpacity,
              .IsPopup = eventArgs.IsPopup,
              .Hash = text.Hash() ^ static_cast<uint32_t>(std::hash<core::UniqueId>()(eventArgs.SenderId)),
              .ButtonScriptingEventsConfiguration = eventArgs.ButtonScriptingEventsConfiguration});
}

// Removes waiting messages only; one that is on the screen stays. It compares with the hash of the
// text alone, as the ShowMessage overloads store it, so messages from events, whose hash includes
// the sender, are normally not found.
void NpcMessageController::Withdraw(const engine::LocalizedString& messageText) {
  std::erase_if(_messagesQueue, [hash = messageText.Hash()](const Message& message) { return message.Hash == hash; });
}

const meta::NpcBioData* NpcMessageController::FindSender(const core::UniqueId& id) const {
  const meta::NpcBioData* sender = _npcRepository->TryGetData(id);
  if (!sender) kLog.Error("Nobody is known as {SenderId}, whose message is dropped", id.ToString());
  return sender;
}

// --- The queue

bool NpcMessageController::MessageAlreadyInQueue(uint32_t hash) const {
  // The shown message has left the queue, so it is compared separately.
  return (_currentMessage && _currentMessage->Hash == hash) ||
         std::ranges::find(_messagesQueue, hash, &Message::Hash) != _messagesQueue.end();
}

void NpcMessageController::AddToQueue(Message message) {
  // The flag is stored because the priority is overwritten further down, and SetWaiting and later
  // answers still need to recognise an answer.
  const bool isAnswer = message.IsAnswer = message.Priority == kAnswer;
  if (isAnswer && _isWaiting) return;  // it would come when the player has long forgotten what he pressed
  if (MessageAlreadyInQueue(message.Hash)) {
    // The player has asked again, perhaps while the answer was about to disappear: it stays for its full time.
    if (isAnswer && _currentMessage && _currentMessage->Hash == message.Hash)
      _viewData.ShowTime.OnNext(message.ShowTime);
    return;
  }
  if (isAnswer) message.Priority = 0;  // later messages keep their places behind those that wait already
  // A popup or a message with an OK button is not interrupted: the answer waits at the back of the
  // queue until that one is closed.
  if (isAnswer && _currentMessage && !_currentMessage->IsPopup && !_currentMessage->ShowOkButton) {
    // The interrupted message comes again afterwards, unless it is an answer: the new one replaces it.
    if (!_currentMessage->IsAnswer) _messagesQueue.push_back(std::move(*_currentMessage));
    _currentMessage.reset();
    // With Visible off, the check at the end of this method shows the answer immediately. The
    // interrupted message was put back before the answer is inserted, so it lies beneath it and
    // follows it.
    _viewData.Visible.OnNext(false);
  }
  const auto moreImportant = std::find_if(_messagesQueue.rbegin(), _messagesQueue.rend(),
                                          [&](const Message& other) { return other.Priority > message.Priority; });
  const auto place = isAnswer                                 ? _messagesQueue.end()
                     : moreImportant == _messagesQueue.rend() ? _messagesQueue.begin()
                                                              : moreImportant.base() - 1;
  _messagesQueue.insert(place, std::move(message));
  if (!_viewData.Visible.Value()) ShowNextMessage();
}

void NpcMessageController::ShowNextMessage() {
  // Emptied even if nothing follows, so a finished message no longer counts as a duplicate or as
  // something to interrupt.
  _currentMessage.reset();
  if (_isWaiting || _messagesQueue.empty()) return;
  const Message& message = _currentMessage.emplace(std::move(_messagesQueue.back()));
  _messagesQueue.pop_back();
  _viewData.Name.OnNext(message.Name);
  _viewData.NpcPicture.OnNext(message.Portrait);
  _viewData.Message.OnNext(message.MessageText);
  _viewData.ShowTime.OnNext(message.ShowTime);
  _viewData.OkButtonVisible.OnNext(message.ShowOkButton);
  _viewData.GuideOkButton.OnNext(message.GuideOkButton);
  // Switched on after the other values, so the view does not appear with the content of the
  // previous message.
  _viewData.Visible.OnNext(true);
  Place();
  if (message.IsPopup) {
    _uiManager->ShowModalWithFade(*this, message.BackgroundOpacity);
  } else {
    _uiManager->ShowOverlay(*this);
  }
}

void NpcMessageController::MessageSeen() {
  _viewData.Visible.OnNext(false);
  // Takes the message out before its closing events are sent. The local copy keeps the
  // configuration alive even if a listener calls Clear. If nothing is current, for instance after
  // Clear, no events are sent.
  const auto message = std::exchange(_currentMessage, std::nullopt);
  if (message) ButtonScriptingEvents::OnClose(message->ButtonScriptingEventsConfiguration, *_eventManager);
  ShowNextMessage();
}

}  // namespace ui
