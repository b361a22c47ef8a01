#pragma once

#include <cstdint>
#include <string>

#include "core/data/MultiObjectDataRepository.h"

namespace ui {

// A page about the game in a social network.
struct SocialButtonSetting {
  ENGINE_RECORD(SocialButtonSetting)
  int32_t Id = 0;
  std::string Alias;  // the usual name of the network
  std::string IconAtlasName;
  std::string IconName;
  std::string Uri;
  bool IsVisible = false;

  int32_t GetId() const { return Id; }

  friend bool operator==(const SocialButtonSetting&, const SocialButtonSetting&) = default;
};

using ISocialButtonsSettingsRepository = core::IMultiObjectDataRepository<SocialButtonSetting, int32_t>;

class SocialButtonsSettingsRepository final : public core::MultiObjectDataRepository<SocialButtonSetting, int32_t> {
 public:
  std::string_view FilePath() const override { return "social_buttons.json"; }
};

}  // namespace ui
