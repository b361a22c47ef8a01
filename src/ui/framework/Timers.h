#pragma once

#include <optional>
#include <string>

#include "engine/locale/Variables.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

// Shows a time, which is given in seconds.
class AbstractTimerView : public BaseView {
 public:
  ENGINE_TYPE(AbstractTimerView)

  virtual void SetTime(double seconds) = 0;
  virtual std::string ConvertTime(double seconds) const = 0;
};

// Shows a time like a clock: 02:05. The text changes once a second, or once in a hundredth of a second.
class DigitalClockTimerView final : public AbstractTimerView {
 public:
  ENGINE_TYPE(DigitalClockTimerView)
  enum class PrecisionCheck { None = 0, Seconds = 1, Centiseconds = 2 };

  void SetTime(double seconds) override;
  std::string ConvertTime(double seconds) const override;  // shows negative times as 0
  // Sets the text before the time. Visible once the time changes.
  void SetPrefix(std::string prefix) { _prefix = std::move(prefix); }

 private:
  PrecisionCheck _precisionCheck = PrecisionCheck::Seconds;
  std::string _prefix;
  // Formats have the syntax of engine::FormatDuration.
  std::string _timerFormat = R"(mm\_ss)";
  bool _largeTimeSupport = false;  // uses another format, if there is one, for times from the threshold on
  std::string _largeTimerFormat;
  int32_t _largeTimeThresholdInSeconds = 86400;
  bool _convertDaysToHours = false;  // "hh" shows all hours, also more than 23
  engine::Ref<engine::Label> _timerLabel;
  std::optional<double> _previousTime;
};
void Describe(engine::TypeBuilder<DigitalClockTimerView::PrecisionCheck>& t);

// Shows seconds with one decimal: 12.3s.
class SecondsTimerView final : public AbstractTimerView {
 public:
  ENGINE_TYPE(SecondsTimerView)
  void SetTime(double seconds) override;
  std::string ConvertTime(double seconds) const override;

 private:
  engine::Ref<engine::Label> _timeLabel;
};

// Shows a time as {time} within a sentence, in whole seconds, rounded up.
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
  std::shared_ptr<engine::StringVariable> _timeVariable;  // null until the view is initialized
  std::optional<double> _previousTime;
};

}  // namespace ui
