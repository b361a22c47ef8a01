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
    // A helmet, a repair kit, and a backpack with a can of fuel and a pouch that holds scrap.
    AddItems(
        letters.back(), 3,
        {Some("17e00000-0000-4000-8000-000000000140", 1), Some("17e00000-0000-4000-8000-000000000008", 1),
         Some("17e00000-0000-4000-8000-000000000009", 1,
              {{Some("17e00000-0000-4000-8000-000000000026"),
                Some("17e00000-0000-4000-8000-000000000010", 0, {{Some("17e00000-0000-4000-8000-000000000002")}})}})},
        itemsManager);
  }
  if (letterCount >= 3) {
    letters.push_back(Create("Extremely joking robot", "How do doggy robots do? They byte! ( ͡° ͜ʖ ͡°)", 900, {}));
    // A vest, four magazines, and two stacks of cartridges.
    AddItems(letters.back(), 7,
             {Some("17e00000-0000-4000-8000-000000000024", 1), Some("17e00000-0000-4000-8000-000000000021", 4),
              Some("17e00000-0000-4000-8000-000000000003", 65)},
             itemsManager);
  }
  for (int32_t i = 3; i < letterCount; ++i)
    letters.push_back(Create("Beautiful robot", kRobotPhoto, 1500, (i - 1) * 60));
  return letters;
}

}  // namespace net::OfflineLetterFactory
