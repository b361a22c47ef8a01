#include "meta/events/TrustedEvents.h"

#include <gtest/gtest.h>

namespace meta {

TEST(ShelterModuleOpenedEventArgs, MatchesWhatNamesItsModulesAndOneOfItsOrigins) {
  using Ids = std::vector<core::UniqueId>;
  const core::UniqueId a = core::UniqueId::New(), b = core::UniqueId::New();
  using enum ShelterTabId;
  const struct {
    ShelterModuleOpenedEventArgs pattern, opened;
    bool isMatched;
  } cases[] = {
      {{Craft, Ids{a}}, {Craft, Ids{a, b}}, true},
      {{Craft, Ids{a}}, {Craft, Ids{b}}, false},
      {{Craft, Ids{a}}, {Orders, Ids{a}}, false},
      {{Craft, Ids{}}, {Craft, std::nullopt}, false},
      {{Craft, std::nullopt}, {Craft, Ids{a}, Orders}, true},
      {{Craft, std::nullopt, Orders}, {Craft, std::nullopt}, false},
      {{Craft, std::nullopt, Orders}, {Craft, std::nullopt, Orders}, true},
      {{Craft, std::nullopt, Orders}, {Craft, std::nullopt, Mailbox}, false},
  };
  for (const auto& c : cases) EXPECT_EQ(c.pattern.IsMatched(c.opened), c.isMatched) << &c - cases;
  EXPECT_FALSE(ShelterModuleOpenedEventArgs().IsMatched(UiWindowInteractEventArgs()));
}

}  // namespace meta
