#pragma once

#include <optional>

#include "battle/client/localization/LocalizationConstantsAsset.h"

namespace meta {
class IPrice;
}

namespace battle {

// Labels for prices, on buttons and on craft benches. Empty for null, and for products of the platform's store, whose
// price texts come from the store.
class PriceLocalizationService {
 public:
  explicit PriceLocalizationService(const LocalizationConstantsAsset& localizationConstants)
      : _localizationConstants(localizationConstants) {}

  std::optional<engine::LocalizedString> Localize(const meta::IPrice* price) const;
  std::optional<engine::LocalizedString> LocalizeForCraft(const meta::IPrice* price) const;

 private:
  const LocalizationConstantsAsset& _localizationConstants;
};

}  // namespace battle
