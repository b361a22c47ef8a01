/*
 * Fills and clears the rows of a list of offers. MarketLotMapper hands the item, the seller and
 * the player's own offer to separate mappers and writes the count itself. OwnLotMapper also
 * carries out a withdrawal: a click opens a question, confirming it sends the request, and the
 * answer closes the question and calls _onAnswer. All rows share _activeMessageBox, so one
 * question is open at a time.
 */
#include "ui/market/MarketLotMapper.h"

#include <utility>

#include "core/time/DateTimeUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/TextFormat.h"
#include "items/components/EconomicComponents.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/TradersManager.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/views/interactions/ItemBuyButtonController.h"
#include "ui/market/MarketManager.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

using meta::market::MarketLotComponent;
using meta::market::MarketLotState;

// --- PlayerEntryMapper

void PlayerEntryMapper::InitializeFrom(const core::UniqueId& accountId, PlayerEntryViewData& view) {
  const auto* trader = _tradersManager.TryGetTrader(accountId);
  view.Loading.OnNext(!trader);
  // Without a record just Loading changes; name and rating keep the empty values that Clear left.
  if (!trader) return;
  view.Name.OnNext(trader->Nickname);
  view.Rating.OnNext(engine::FormatNumber(trader->Rating, "0.0", engine::Culture::Current()));
}

void PlayerEntryMapper::Clear(PlayerEntryViewData& view) {
  view.Loading.OnNext(false);
  view.Name.OnNext();
  view.Rating.OnNext();
}

// --- OwnLotMapper

OwnLotMapper::OwnLotMapper(UiManager& uiManager, const battle::MessageBoxConfiguration& question,
                           MarketManager& marketManager, std::function<void()> onAnswer)
    : _uiManager(uiManager), _question(question), _marketManager(marketManager), _onAnswer(std::move(onAnswer)) {
  // The message refers to this shared variable, so AskToCancel can set a new time without
  // rebuilding the message.
  _question.Message.Variables().Set("returnTime", _returnTime);
  // The box stays open after a click, so that it can remain while the request runs. CloseQuestion
  // therefore has to close it, both after a cancel and after an answer.
  _question.DisableClosingByConfirmOrCancelClick = true;
}

void OwnLotMapper::InitializeFrom(const items::ItemPtr& lot, OwnLotViewData& view) {
  const auto* component = lot->GetComponent<MarketLotComponent>();
  if (!component || !lot->HasComponent<items::CommodityComponent>()) return;
  if (component->Finish)
    view.SecondsLeft.OnNext(static_cast<float>((*component->Finish - core::DateTimeUtils::UtcNow()).Seconds()));
  // The handler keeps a copy of the id rather than the component, so it does not depend on how
  // long the lot exists.
  _clicks[&view] = view.CancelLotCommand.Subscribe([this, id = component->LotId](const Unit&) { AskToCancel(id); });
  view.IsCanceled.OnNext(component->Status == MarketLotState::CancelRequested ||
                         component->Status == MarketLotState::ReturningInProcess);
}

void OwnLotMapper::Clear(OwnLotViewData& view) {
  // Ends the subscription first, so that a reused row can't ask about its former offer.
  _clicks.erase(&view);
  view.IsOwnLot.OnNext(false);
  view.IsCanceled.OnNext(false);
  view.SecondsLeft.OnNext(0);
}

void OwnLotMapper::AskToCancel(const core::UniqueId& lotId) {
  if (_activeMessageBox) return;
  const engine::UtcTime returnTime = _marketManager.CalculateLotReturnTime();
  // The offset is taken at the return time, not now, as daylight saving may change in between:
  // 12:00 UTC with an offset of +1 hour then reads 13:00, even if the offset is +2 today.
  const auto localTime = engine::LocalTime::From(returnTime, engine::CurrentClock().LocalOffset(returnTime));
  _returnTime->Set(engine::FormatDateAndTime(localTime, engine::Culture::Current()));
  _activeMessageBox = &_uiManager.ShowMessageBox(
      _question, [this, lotId] { Cancel(lotId); }, _question.ShowCancelButton, [this] { CloseQuestion(); }, false, {});
}

engine::Task<> OwnLotMapper::Cancel(core::UniqueId lotId) {
  const MessageBox* question = _activeMessageBox.Get();
  auto cancellation = _marketManager.CancelLot(lotId);
  auto answer =
      ExecuteWithoutMessage(_uiManager, std::move(cancellation), question ? &question->ConfirmButton() : nullptr);
  const auto result = co_await answer;
  // The question goes away before an error appears, and the next question can be opened from here
  // on.
  CloseQuestion();
  // A failure without an error code means that the lot was sold meanwhile: LotAlreadyBoughtEventArgs tells the player.
  if (!result.Success) _uiManager.ShowMessageBox(result.ErrorInfo, false);
  _onAnswer();
}

void OwnLotMapper::CloseQuestion() {
  // The member is emptied before the box closes, so a further call during the closing finds
  // nothing to close.
  if (MessageBox* question = std::exchange(_activeMessageBox, {}).Get()) question->CloseManually();
}

// --- MarketLotMapper

void MarketLotMapper::InitializeFrom(const items::ItemPtr& lot, LotViewData& view) {
  _itemMapper->InitializeFrom(lot, view.Item);
  if (const auto* owner = lot->GetComponent<meta::market::OwnerComponent>()) {
    _sellerMapper->InitializeFrom(owner->AccountId(), view.Seller);
    const bool isOwnLot = owner->AccountId() == _ownAccountId;
    view.OwnLot.IsOwnLot.OnNext(isOwnLot);
    if (isOwnLot) _ownLotMapper->InitializeFrom(lot, view.OwnLot);
  }
  // Comes after the own-offer data, because the button receives it and IsOwnLot is already set by
  // then.
  if (_buyButton) _buyButton->InitializeFrom(lot, view.Item, &view.OwnLot);
  const auto* commodity = lot->GetComponent<items::CommodityComponent>();
  const int32_t count = commodity ? commodity->Count : 0;
  // A count of 25 gives "25", 0 gives an empty text and -1 gives "∞". A lot without a
  // CommodityComponent counts as 0.
  view.Count.OnNext(count == 0 ? "" : count < 0 ? "∞" : std::to_string(count));
}

void MarketLotMapper::Clear(LotViewData& view) {
  // The parts are cleared in the reverse order of filling, the button first because it works on
  // the item's view data. The other mappers run for every row, even one that had no owner.
  if (_buyButton) _buyButton->Clear(view.Item);
  view.Count.OnNext();
  _ownLotMapper->Clear(view.OwnLot);
  _sellerMapper->Clear(view.Seller);
  _itemMapper->Clear(view.Item);
}

}  // namespace ui
