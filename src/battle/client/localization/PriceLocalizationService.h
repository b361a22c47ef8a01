#pragma once

#include <optional>

#include "battle/client/localization/LocalizationConstantsAsset.h"

namespace meta {
class IPrice;
}

namespace battle {

// The labels of prices: on buttons that say what something costs, and on those of the craft benches. There is none for
// null, nor for products of the store, which has texts of its own.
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
