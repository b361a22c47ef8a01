#include "net/offline/OfflineLetterFactory.h"

#include <string_view>

#include "items/mailbox/MailboxUtils.h"
#include "items/resources/ItemWithOptionalContainer.h"

namespace net::OfflineLetterFactory {

using items::ItemWithOptionalContainer;

namespace {

constexpr std::string_view kRobotPhoto = R"(
   _[]_
  [o  o]
  [_==_]
 /|    |\
d |____| b
  _||||_
Hey, look at my new photo.)";

ItemWithOptionalContainer Some(std::string_view templateId, int32_t count = 0,
                               std::optional<std::vector<ItemWithOptionalContainer>> content = {}) {
  return {.Count = count, .ItemTemplateId = *core::UniqueId::Parse(templateId), .ContainerContent = std::move(content)};
}

items::RewardTextPtr Text(std::string_view text) {
  auto made = std::make_shared<items::StringRewardText>();
  made->Text = text;
  return made;
}

items::Letter Create(std::string_view from, std::string_view message, int32_t expires,
                     std::optional<int32_t> rewardsExpire) {
  return items::MailboxUtils::CreateLetter({{}, {Text(from), Text(message), expires, rewardsExpire}});
}

void AddItems(items::Letter& letter, int32_t initialRewardsCount, const std::vector<ItemWithOptionalContainer>& items,
              items::IItemsManager& itemsManager) {
  auto reward = std::make_shared<items::ItemsReward>();
  reward->Items = items::ItemWithOptionalContainerUtils::CreateRewardsDto(items, itemsManager);
  letter.Rewards.push_back(std::move(reward));
  letter.InitialRewardsCount = initialRewardsCount;
}

}  // namespace

std::vector<items::Letter> CreateInitialLetters(int32_t letterCount, items::IItemsManager& itemsManager) {
  std::vector<items::Letter> letters;
  if (letterCount >= 1) letters.push_back(Create("The caretaker", "Welcome home. The heating works again.", 19800, 30));
  if (letterCount >= 2) {
    letters.push_back(Create("Extremely boring robot",
                             "I'm sending you very boring message because my creators don't like jokes", 112320, 120));
    AddItems(
        letters.back(), 3,
        {Some("17f481eb-0cb3-441c-a5d3-36bc7a047f9f", 1), Some("34191a8f-f8e3-412e-845a-ca812261402e", 1),
         Some("0512b4bf-1eec-4818-a314-510e08bda0a1", 1,
              {{Some("798db9cb-47fd-4be5-b6ca-71fac65a700b"),
                Some("4abf91ad-a2a8-47ff-a22e-1dff2de5e5d5", 0, {{Some("74c7349f-f705-4971-9c9e-080416105b84")}})}})},
        itemsManager);
  }
  if (letterCount >= 3) {
    letters.push_back(Create("Extremely joking robot", "How do doggy robots do? They byte! ( ͡° ͜ʖ ͡°)", 900, {}));
    AddItems(letters.back(), 7,
             {Some("594232ba-770b-4026-a2b9-bf9cc331e5b2", 1), Some("67d47d16-5a14-4f20-a8c8-3597dab8be55", 4),
              Some("e3e576c5-7cf4-4e9b-8283-2fd5eb4676d2", 65)},
             itemsManager);
  }
  for (int32_t i = 3; i < letterCount; ++i)
    letters.push_back(Create("Beautiful robot", kRobotPhoto, 1500, (i - 1) * 60));
  return letters;
}

}  // namespace net::OfflineLetterFactory
