#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/model/ItemStatusId.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/market/MarketConfigurationData.h"

namespace meta::market {

// Makes the letters of the market: with bought goods, with money, and with what comes back. A client finds the letter
// of a purchase by the lot's id.
class MailboxManager {
 public:
  // Both have to outlive the manager.
  MailboxManager(const items::IItemTemplatesRepository& itemTemplates,
                 const IMarketConfigurationDataRepository& configuration)
      : _itemTemplates(itemTemplates), _configuration(configuration) {}

  // For the buyer of `count` units. `item` is one unit. Nothing, with an error in the log, when they can't be made.
  std::optional<items::LetterToSendDescription> CreateLetterWithLotItemForConsumer(
      const items::ItemWithContainerDto& item, int32_t count, const core::UniqueId& lotId,
      const core::UniqueId& traderId) const;
  // The same for any letter. All things get the status, too.
  std::optional<items::LetterToSendDescription> CreateLetter(const items::ItemWithContainerDto& item, int32_t count,
                                                             const items::LetterDescription& letterDescription,
                                                             const core::UniqueId& lotId,
                                                             const core::UniqueId& traderId,
                                                             items::ItemStatusId addStatus) const;
  // With things that exist already.
  static items::LetterToSendDescription CreateLetter(std::vector<items::ItemWithContainerDto> rewards,
                                                     const MarketConfigurationData& configuration,
                                                     const core::UniqueId& lotId, const core::UniqueId& traderId);

 private:
  const items::IItemTemplatesRepository& _itemTemplates;
  const IMarketConfigurationDataRepository& _configuration;
};

}  // namespace meta::market
