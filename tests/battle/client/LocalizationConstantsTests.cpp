/*
 * Checks how error codes, enum values, movement restrictions, network problems and prices are
 * matched with localized texts. Some tests build their own constants, in JSON or directly in code,
 * to pin down the rules for gaps and duplicates; others use the texts that come with the program.
 * Messages meant for the player are caught by Ui, which loads the shared constants when it is
 * made. Where the constants come from assets, the client types have to be registered first, as the
 * type names in the JSON are resolved through the registry.
 */
#include <gtest/gtest.h>

#include "battle/client/Register.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/localization/PriceLocalizationService.h"
#include "battle/client/services/IUiManager.h"
#include "battle/client/services/NetworkProblemMessages.h"
#include "core/events/NetworkProblems.h"
#include "engine/assets/AssetService.h"
#include "engine/files/Files.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeRegistry.h"
#include "items/operations/processing/ErrorInfo.h"
#include "meta/payments/Prices.h"

namespace battle {

TEST(LocalizationConstantsAsset, FirstEntriesCountAndDefaultsFillGaps) {
  using items::ErrorCodes;
  RegisterClientTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  // Makes the JSON form of a localized string; the table is "T" everywhere, so entries differ only
  // by key.
  const auto text = [](const char* key) { return std::string(R"({"table": "T", "key": ")") + key + "\"}"; };
  // The gaps are intended: NotEnoughSpace occurs twice, CantRotateItem has no message, and the ids
  // of Rank skip 1. Abilities are given once as a number and once by name.
  app.Assets().AddFile("Constants", R"({"format": 1, "type": "LocalizationConstantsAsset",
      "DefaultErrorCodeMessage": {"Message": )" +
                                        text("default") + R"(},
      "ErrorCodeMessages": [
        {"Code": "NotEnoughSpace", "MessageConfiguration": {"Message": )" +
                                        text("first") + R"(}},
        {"Code": "NotEnoughSpace", "MessageConfiguration": {"Message": )" +
                                        text("second") + R"(}},
        {"Code": "CantRotateItem"}],
      "Enums": [{"Name": "Rank", "IdNames": [{"Id": 0, "LocalizedName": )" +
                                        text("zero") + R"(},
                                             {"Id": 2, "LocalizedName": )" +
                                        text("two") + R"(}]}],
      "LocomotionRestrictionAlerts": [
        {"Reason": {"ReasonType": "AffectedByJammed", "Abilities": 6, "BodyPartId": 3}, "SoundFxId": 1},
        {"Reason": {"ReasonType": "AffectedByOverweight", "Abilities": "Sprint", "BodyPartId": 3}, "SoundFxId": 2}]})");
  auto load = engine::Load<LocalizationConstantsAsset>("Constants");
  load.Wait();
  ASSERT_TRUE(load.IsSucceeded());
  const LocalizationConstantsAsset& constants = *load.Result();

  // The first of two entries for a code wins. An entry without a message and a code without an
  // entry both end at the default message, so callers get a text in either case.
  for (const auto& [code, key] : {std::pair(ErrorCodes::NotEnoughSpace, "first"),
                                  {ErrorCodes::CantRotateItem, "default"},
                                  {ErrorCodes::None, "default"}})
    EXPECT_EQ(constants.GetMessageForErrorCodeNotNull(code).Message.Entry().key, key);

  // Texts belong to enum values by position, not by number.
  std::string names;
  // The enum type decides how many names come back, and "Rank" only supplies the texts. The four
  // values give "zero" for 0, nothing for 1, "two" for 2 and nothing for 3, each followed by a
  // comma.
  for (const auto& name : constants.GetAllEnumNames(engine::TypeOf<meta::PopupNotificationColor>(), "Rank"))
    names += name.Entry().key + ",";
  EXPECT_EQ(names, "zero,,two,,");
  // Capturing starts here, so the count below covers only the lookup of the unknown name, which
  // returns an empty string instead of failing.
  engine::LogCapture log;
  EXPECT_TRUE(constants.GetEnumName("Unknown", 0).IsEmpty());
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find Enum with name Unknown"), 1);

  struct Case {
    RestrictionReason reason;
    int32_t sound;  // 0: no alert
  };
  const auto legs = static_cast<items::CharacterAbilities>(6);
  // The body part matters for AffectedByJammed: part 3 finds sound 1, part 4 finds nothing. For
  // AffectedByOverweight it doesn't, as part 4 still finds the entry written with part 3, but the
  // abilities have to fit: the value 6 finds no alert.
  for (const Case& c : {Case{{RestrictionReasonType::AffectedByJammed, legs, 3}, 1},
                        {{RestrictionReasonType::AffectedByJammed, legs, 4}, 0},
                        {{RestrictionReasonType::AffectedByOverweight, items::CharacterAbilities::Sprint, 4}, 2},
                        {{RestrictionReasonType::AffectedByOverweight, legs, 3}, 0}}) {
    const auto* alert = constants.GetRestrictionAlertConfigurationByReason(c.reason);
    // A missing alert is a null pointer, turned into 0 here so that both outcomes can be compared
    // as one number.
    EXPECT_EQ(alert ? alert->SoundFxId : 0, c.sound);
  }
}

namespace {

struct Ui final : IUiManager {
  Ui() {
    // Steps the app itself until the shared constants are loaded. The member app already exists at
    // this point, since members are built before the constructor's body runs.
    const engine::Task<> texts = LocalizationConstantsAsset::Initialize();
    while (!texts.IsFinished()) app.Step();
  }
  engine::HeadlessApp app;
  engine::LocalizedString message;
  using IUiManager::ShowMessageBox;
  // An override hides the base overloads of the same name, and the using declaration above brings
  // them back. The overloads that take errors arrive here with a finished configuration.
  void ShowMessageBox(const MessageBoxConfiguration& configuration, std::function<void()>, bool,
                      std::function<void()>) override {
    // Keeps the last message only. The callbacks are dropped, so nothing that waits for the box to
    // be closed will run.
    message = configuration.Message;
  }
};

}  // namespace

TEST(UiManager, ExplainsWhyAnItemWasntMoved) {
  RegisterClientTypes(engine::TypeRegistry::Shared());
  Ui ui;
  // With no error and false as the second argument, no box is shown and the message stays empty.
  // With true, the same ErrorInfo shows the default message.
  ui.ShowMessageBox(items::ErrorInfo(), false);
  EXPECT_TRUE(ui.message.IsEmpty());
  ui.ShowMessageBox(items::ErrorInfo(), true);
  EXPECT_EQ(ui.message.Entry().key,
            LocalizationConstantsAsset::Instance()->DefaultErrorCodeMessage.Message.Entry().key);
  ui.ShowMessageBox(items::ErrorCodes::NotEnoughSpace, false);
  EXPECT_EQ(ui.message.Entry().key, "error-not-enough-space");
  // The text of a rule is preferred to the general text, and can contain it.
  ui.ShowMessageBox(items::ErrorInfo::Create(items::ErrorCodes::NotEnoughSpace, {"Rules", 5}), false);
  // The table name comes from the rule given in the ErrorInfo, not from the constants.
  EXPECT_EQ(ui.message.Table(), "Rules");
  // The general text travels along as a nested variable, so the text of the rule can place it
  // where it likes.
  const auto general = ui.message.Variables().Find<engine::LocalizedString>("operation-error-message");
  ASSERT_TRUE(general);
  EXPECT_EQ(general->Entry().key, "error-not-enough-space");
}

TEST(NetworkProblemMessages, TellWhenMaintenanceBegins) {
  RegisterClientTypes(engine::TypeRegistry::Shared());
  Ui ui;
  // There is no problem yet, but a time is given: this combination announces maintenance ahead.
  const core::CommonNetworkProblemEventArgs problem(core::CommonNetworkProblemEventArgs::Types::NoProblem,
                                                    engine::UtcTime::FromDate(2026, 12, 24));
  ShowNetworkProblem(problem, ui, {});
  EXPECT_EQ(ui.message.Entry().key, "maintenance-soon");
  ASSERT_EQ(ui.message.Arguments().size(), 1u);
  // Looks for the year alone, which leaves the format of the date and time open.
  EXPECT_NE(std::get<std::string>(ui.message.Arguments()[0]).find("2026"), std::string::npos);
  // The argument must go into a copy. Otherwise the shared constant would collect one more with
  // each announcement.
  EXPECT_TRUE(LocalizationConstantsAsset::Instance()->MaintenanceSoon.Message.Arguments().empty());
}

TEST(PriceLocalizationService, LabelsEveryKindOfPrice) {
  const std::string picture = "<sprite=\"TextIcons\" name=\"Vazar_0\" tint=1> ";
  // Filled by hand, so this test needs neither an app nor registered types.
  LocalizationConstantsAsset constants;
  constants.Price = {.Free = {"T", "free"}, .AnyLabel = {"T", "any"}, .WatchAd = {"T", "ad"}};
  constants.Price.Craft.GetForCurrency = {"T", "craft"};
  const PriceLocalizationService service(constants);

  meta::CurrencyPrice price;
  // Two amounts in one price: each gets its own picture, thousands are separated by commas, and a
  // space stands between them.
  price.Price.Items = {{.Count = 1234567}, {.Count = 5}};
  // The same price is labelled twice: the purpose chooses the key, while the amounts in "var" stay
  // the same.
  for (const auto& [label, key] :
       {std::pair(service.Localize(&price), "any"), {service.LocalizeForCraft(&price), "craft"}}) {
    EXPECT_EQ(label->Entry().key, key);
    EXPECT_EQ(label->Variables().Find<engine::StringVariable>("var")->Get(), picture + "1,234,567 " + picture + "5");
  }
  // The variable was set on a copy; the constant itself must stay free of it, as it serves every
  // later price.
  EXPECT_EQ(constants.Price.AnyLabel.Variables().Find("var"), nullptr);
  const meta::ForFree free;
  EXPECT_EQ(service.Localize(&free)->Entry().key, "free");
  const meta::WatchRewardedAd ad;
  EXPECT_EQ(service.Localize(&ad)->Entry().key, "ad");
  const meta::InAppPrice inApp;
  // Prices without a label here give an empty result instead of an error, and so does a null
  // price. Callers have to check before they use it.
  EXPECT_FALSE(service.Localize(&inApp));
  EXPECT_FALSE(service.Localize(nullptr));
}

// Checks the texts that the program ships with.
TEST(LocalizationConstantsAsset, HasATextForEveryErrorCode) {
  RegisterClientTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  const auto read = [](const char* path) { return engine::ReadText(engine::PackagedFolder(), path).value(); };
  // The packaged file is added under the short name that the load below asks for.
  app.Assets().AddFile("Constants", read("Localization/Localization_Constants.asset.json"));
  auto load = engine::Load<LocalizationConstantsAsset>("Constants");
  load.Wait();
  ASSERT_TRUE(load.IsSucceeded());
  const std::string texts = read("Localization/Constants.json");
  // Walks the registered enum, so a new error code is checked here without a change to the test.
  for (const auto& code : engine::TypeOf<items::ErrorCodes>().Enum()->Entries()) {
    if (code.value == 0) continue;
    const auto& message = load.Result()->GetMessageForErrorCodeNotNull(static_cast<items::ErrorCodes>(code.value));
    const std::string& key = message.Message.Entry().key;
    // A code that falls back to the default key has no entry of its own.
    EXPECT_NE(key, load.Result()->DefaultErrorCodeMessage.Message.Entry().key) << code.name;
    // The quotes are part of the search, so a key isn't found merely as a piece of a longer one.
    EXPECT_NE(texts.find('"' + key + '"'), std::string::npos) << code.name;
  }
}

}  // namespace battle
