#pragma once

#include <optional>
#include <string>

#include "engine/locale/Variables.h"
#include "ui/framework/BaseView.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

// Shows a time in seconds.
class AbstractTimerView : public BaseView {
 public:
  ENGINE_TYPE(AbstractTimerView)

  virtual void SetTime(double seconds) = 0;
  virtual std::string ConvertTime(double seconds) const = 0;
};

// As a clock does: 02:05. The text changes once a second, or a hundredth of it.
class DigitalClockTimerView final : public AbstractTimerView {
 public:
  ENGINE_TYPE(DigitalClockTimerView)
  enum class PrecisionCheck { None = 0, Seconds = 1, Centiseconds = 2 };

  void SetTime(double seconds) override;
  std::string ConvertTime(double seconds) const override;  // less than nothing is 0
  // Stands before the time, from its next change on.
  void SetPrefix(std::string prefix) { _prefix = std::move(prefix); }

 private:
  PrecisionCheck _precisionCheck = PrecisionCheck::Seconds;
  std::string _prefix;
  // As those of engine::FormatDuration.
  std::string _timerFormat = R"(mm\_ss)";
  bool _largeTimeSupport = false;  // another format from the threshold on, if there is one
  std::string _largeTimerFormat;
  int32_t _largeTimeThresholdInSeconds = 86400;
  bool _convertDaysToHours = false;  // "hh" counts on after a day
  engine::Ref<engine::Label> _timerLabel;
  std::optional<double> _previousTime;
};
void Describe(engine::TypeBuilder<DigitalClockTimerView::PrecisionCheck>& t);

// To a tenth: 12.3s.
class SecondsTimerView final : public AbstractTimerView {
 public:
  ENGINE_TYPE(SecondsTimerView)
  void SetTime(double seconds) override;
  std::string ConvertTime(double seconds) const override;

 private:
  engine::Ref<engine::Label> _timeLabel;
};

// Within a sentence, as its {time}: in whole seconds, of which the last one that has begun still counts.
class SecondsTimerLocalizedView final : public AbstractTimerView {
 public:
  ENGINE_TYPE(SecondsTimerLocalizedView)
  void SetTime(double seconds) override;
  std::string ConvertTime(double seconds) const override;
  void OnCreate() override { Initialize(); }

 private:
  void Initialize();

  std::string _timeFormat = R"(mm\:ss)";
  engine::Ref<engine::LocalizedText> _timerLocalizedText;
  std::shared_ptr<engine::StringVariable> _timeVariable;  // once it is initialized
  std::optional<double> _previousTime;
};

}  // namespace ui
