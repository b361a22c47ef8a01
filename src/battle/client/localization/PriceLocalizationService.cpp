/*
 * Picks the label for a price. Both public methods choose three texts from the localization
 * constants, for currency, free and advertisement, and one shared helper decides between them by
 * the price's dynamic type. A null price passes each cast as null and so ends as an empty
 * optional, like a price of an unhandled kind.
 */
#include "battle/client/localization/PriceLocalizationService.h"

#include "battle/client/localization/CurrencyTexts.h"
#include "meta/payments/Prices.h"

namespace battle {

namespace {

std::optional<engine::LocalizedString> LabelOf(const meta::IPrice* price, const engine::LocalizedString& forCurrency,
                                               const engine::LocalizedString& forFree,
                                               const engine::LocalizedString& forAd) {
  if (const auto* currencyPrice = dynamic_cast<const meta::CurrencyPrice*>(price)) {
    engine::LocalizedString label = forCurrency;
    const std::string amount = CurrencyTypeUtils::GetAsString(currencyPrice->Price);
    // The template text has a placeholder named var. A price of 500 puts the string that
    // CurrencyTypeUtils makes of 500 there, not the bare number.
    label.Variables().Set("var", std::make_shared<engine::StringVariable>(amount));
    return label;
  }
  if (dynamic_cast<const meta::ForFree*>(price)) return forFree;
  if (dynamic_cast<const meta::WatchRewardedAd*>(price)) return forAd;
  return std::nullopt;
}

}  // namespace

std::optional<engine::LocalizedString> PriceLocalizationService::Localize(const meta::IPrice* price) const {
  const PriceLocalization& labels = _localizationConstants.Price;
  return LabelOf(price, labels.AnyLabel, labels.Free, labels.WatchAd);
}

std::optional<engine::LocalizedString> PriceLocalizationService::LocalizeForCraft(const meta::IPrice* price) const {
  const CraftLocalizations& labels = _localizationConstants.Price.Craft;
  return LabelOf(price, labels.GetForCurrency, labels.GetForFree, labels.GetForAd);
}

}  // namespace battle
