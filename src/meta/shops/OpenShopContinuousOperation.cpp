/*
 * Fills a trader with goods drawn for the player who opens it, and brings the same goods to the
 * client. GetActionDuration sets the wait, then ExecuteOneTime does the work on the authority
 * alone and leaves the goods in _commodities. CreateFinishConfirmation moves them into a message
 * along with the trader's own data, and ApplyFinishConfirmation rebuilds the container from that
 * message. Both sides add the goods through AddToTrader and in the same order, which keeps the two
 * layouts equal.
 */
#include "meta/shops/OpenShopContinuousOperation.h"

#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountComponent.h"
#include "items/account/IAccount.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/data/GameplayConstantsData.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/shops/Commodities.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "meta/state/AccountShop.h"

namespace meta {

using items::Item;
using items::ItemPtr;
using items::ItemsOperationContext;

namespace {

const engine::Logger kLog = engine::Logger::Get("OpenShopContinuousOperation");

// Shared by StockUp and ApplyFinishConfirmation: if one side placed goods in another way, the
// client's grid would differ from the server's.
bool AddToTrader(Item& trader, Item& article) {
  return items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*trader.Container(), article);
}

// Draws goods for the player, puts them into the trader's container and returns them.
std::optional<std::vector<CommodityDto>> StockUp(ItemsOperationContext& context, Item& trader,
                                                 items::ShopTemplateComponent& component,
                                                 const items::IAccount& account) {
  const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
  const auto* shopTemplates = repositories.GetRepository<IShopTemplateDataRepository>();
  const auto* constants = repositories.GetRepository<items::IGameplayConstantsDataRepository>();
  // Checks more repositories than are used here, because UpdatePricelist and the factory it
  // creates dereference theirs without a test.
  if (!repositories.GetRepository<items::IItemTemplatesRepository>() ||
      !repositories.GetRepository<items::IItemPresetDataRepository>() || !shopTemplates ||
      !repositories.GetRepository<IShopRandomByCriteriaSettingsDataRepository>() || !constants) {
    kLog.Error("No repositories");
    return std::nullopt;
  }
  items::IItemsManager& itemsManager = context.ItemsManager();
  const items::AccountInfo info{.AccountLevel = account.GetLevel(), .Counters = &account.GetCounters()};
  // Stands in for the account when UpdatePricelist tests unlock requirements, which are checked
  // against items. It carries the player's level and counters. The list below holds a raw pointer,
  // so accountItem has to live until UpdatePricelist is done; if it is null, requirements are
  // tested against an empty list.
  const ItemPtr accountItem = items::ItemUtils::CreateFakeAccountItem(info, &constants->GetData(), itemsManager);
  std::vector<Item*> accountItems;
  if (accountItem) accountItems.push_back(accountItem.get());

  // Both objects live only for this call. UpdatePricelist also writes times, rules and
  // coefficients into them, but only the commodities are used afterwards.
  AccountShop shop;
  shop.ShopTemplateId = component.ShopTemplateId();
  component.SetNpcBioId(shopTemplates->GetData(shop.ShopTemplateId).NpcBioId);
  AccountPricelist pricelist;
  // Ignores errors: the goods that were made before an error are offered.
  ShoppingManagerUtils::UpdatePricelist(shop, pricelist, itemsManager, accountItems, repositories);

  std::vector<CommodityDto> commodities;
  for (CommodityDto& commodity : pricelist.Commodities) {
    const ItemPtr article = ShoppingUtils::TryCreateCommodityItem(commodity, itemsManager);
    // A commodity that can't be created or placed is left out of the result too, so the client is
    // told only of goods that are in the trader.
    if (!article) {
      kLog.Error(
          "Can't create item for commodity on server "
          "(CommodityItemTemplateId={CommodityItemTemplateId};CommodityDtoId={CommodityDtoId})",
          commodity.ItemDto.TemplateId, commodity.Id);
      continue;
    }
    if (article->IsContainer()) account.GetItemsProvider().ItemStatusProvider().SetIsInspected(article->Id(), true);
    if (!AddToTrader(trader, *article)) {
      kLog.Error(
          "Can't add commodity to shop (ShopItemTemplateId={ShopItemTemplateId};ShopItemId={ShopItemId};"
          "ShopTemplateId={ShopTemplateId};CommodityTemplateId={CommodityTemplateId})",
          trader.TemplateId(), trader.Id(), shop.ShopTemplateId, article->TemplateId());
      continue;
    }
    // Comes last because the move empties the commodity, which the messages above still read. The
    // order of this list is the order of placing, and the client repeats it.
    commodities.push_back(std::move(commodity));
  }
  return commodities;
}

}  // namespace

OpenShopContinuousOperation::OpenShopContinuousOperation()
    : SearchContinuousOperation(kLog, "{ItemId} is out of looting range for player {PlayerId}") {}

void OpenShopContinuousOperation::Describe(engine::TypeBuilder<OpenShopContinuousOperation>& t) {
  t.TypeId("OpenShopContinuousOperation").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &OpenShopContinuousOperation::ItemId).Key(3);
}

void OpenShopContinuousOperation::FinishConfirmation::Describe(engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("OpenShopContinuousOperation.FinishConfirmation").Base<AbstractFinishConfirmation>();
  t.Field("Commodities", &FinishConfirmation::Commodities).Key(2);
  t.Field("ItemToInspect", &FinishConfirmation::ItemToInspect).Key(3);
}

// Throws when the base class has no item to inspect yet, so the callers can use the reference
// without a test.
Item& OpenShopContinuousOperation::GetTrader() const {
  if (!ItemToInspect()) throw engine::InvalidOperation("You should call before start first");
  return *ItemToInspect();
}

std::optional<float> OpenShopContinuousOperation::GetActionDuration(ItemsOperationContext& context,
                                                                    const core::ConnectionIdPtr& sender) {
  const std::optional<float> duration = SearchContinuousOperation::GetActionDuration(context, sender);
  // No duration from the base class is passed on as it is; a known trader doesn't turn it into 1.
  if (!duration) return duration;
  const Item* trader = context.FindItem(ItemId);
  // The trader is looked up by ItemId first; GetTrader is the fallback and throws if there is no
  // item to inspect either.
  if (!trader) trader = &GetTrader();
  const items::IItemStatusProvider* statuses = context.GetItemStatusProvider(sender);
  // One of the two marks is enough. With a base duration of 5, a trader whose container is
  // inspected takes 1 even if this player has no mark for it; with neither mark it takes 5.
  const bool isKnown = trader->Container()->IsInspected() || (statuses && statuses->IsInspected(trader->Id()));
  return isKnown ? 1 : duration;
}

bool OpenShopContinuousOperation::ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                 bool isAuthority) {
  Item& trader = GetTrader();
  if (!isAuthority) return true;  // clients get the goods at the end
  const items::IAccount* account = context.GetAccount(player);
  if (!account || !context.FindPlayerIdByConnectionId(player)) return false;
  auto* component = trader.GetComponent<items::ShopTemplateComponent>();
  if (!component) {
    kLog.Error("Tried to open noy shop (itemId={itemId})", trader.Id());
    return false;
  }
  items::IItemsContainer& container = *trader.Container();
  items::IItemStatusProvider& statuses = account->GetItemsProvider().ItemStatusProvider();
  // Has to be read before the next line sets the mark, or each visit would look like a later one
  // and no goods would be drawn.
  const bool wasInspected = statuses.IsInspected(trader.Id());
  statuses.SetIsInspected(trader.Id(), true);
  container.SetInspected(true);

  // The player's own mark decides, not the container's: without it new goods are drawn, with it
  // the goods still in the trader are listed again.
  if (!wasInspected) {
    if (container.ItemsCount() > 0) {
      kLog.Error(
          "Shop must be empty before inspect, may be incorrect spawm configuration "
          "(ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
          trader.Id(), trader.TemplateId());
      // Clears what was there before StockUp, so that the container and the list sent to the
      // client hold the same goods.
      container.RemoveAllItems();
    }
    _commodities = StockUp(context, trader, *component, *account);
  } else if (container.ItemsCount() > 0) {
    // Only set when there are goods. For a known trader that is empty, _commodities stays without
    // a value, and ApplyFinishConfirmation then leaves the client's trader as it is.
    std::vector<CommodityDto>& commodities = _commodities.emplace();
    for (const Item& article : container.GetItems(false))
      if (std::optional<CommodityDto> commodity = ShoppingUtils::TryCreateCommodityDto(article))
        commodities.push_back(std::move(*commodity));
  }
  return true;
}

items::ItemOperationPtr OpenShopContinuousOperation::CreateFinishConfirmation(ItemsOperationContext&,
                                                                              const core::ConnectionIdPtr&) {
  auto confirmation = std::make_shared<FinishConfirmation>();
  // Moves the goods out, so the operation no longer has them after its first confirmation.
  confirmation->Commodities = std::move(_commodities);
  if (ItemToInspect()) confirmation->ItemToInspect = items::ItemFactory::CreateDtoFrom(*ItemToInspect());
  return confirmation;
}

bool OpenShopContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                          const items::AbstractFinishConfirmation& confirmation,
                                                          const core::ConnectionIdPtr& owner) {
  Item& trader = GetTrader();
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  // A message of another type is a failure. One of the right type that lacks the goods or the
  // trader counts as success and changes nothing.
  if (!result || !result->Commodities || !result->ItemToInspect) return result != nullptr;
  if (result->ItemToInspect->Id != trader.Id()) {
    kLog.Error("Local information doesn't match confirmation: {ItemId} Confirmation {ConfirmedItemId}", trader.Id(),
               result->ItemToInspect->Id);
    return false;
  }
  // Comes before the goods are added, since they have to be placed into the trader's state as the
  // server sent it.
  items::ItemFactory::ApplyDto(context.ItemsManager(), trader, *result->ItemToInspect);
  if (items::IItemStatusProvider* statuses = context.GetItemStatusProvider(owner))
    statuses->SetIsInspected(trader.Id(), true);
  // Old contents would take up cells and push the goods to other places than on the server.
  if (trader.Container()->ItemsCount() > 0) trader.Container()->RemoveAllItems();
  // Adds the goods in the server's order to a grid like the server's, so that everything gets the same place.
  for (const CommodityDto& commodity : *result->Commodities) {
    const ItemPtr article = ShoppingUtils::TryCreateCommodityItem(commodity, context.ItemsManager());
    if (!article) {
      kLog.Error("Can't create item for commodity on client (CommodityDtoId={CommodityDtoId})", commodity.Id);
      continue;
    }
    // The created item may already have a parent. In this trader it is left alone; in another
    // container it is taken out first, so that it never sits in two.
    if (article->Parent() == &trader) continue;
    if (article->Parent()) article->Parent()->Container()->RemoveItem(*article);
    AddToTrader(trader, *article);
  }
  // Sent once, after the loop, so that listeners see the whole stock and not a half-filled trader.
  items::Utils::PublishContainerChanged(context, trader.Id());
  return true;
}

}  // namespace meta
