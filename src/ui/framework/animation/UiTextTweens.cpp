/*
 * Builds a linear tween that rewrites a label with each integer it passes, using a callback that
 * formats the number.
 */
#include "ui/framework/animation/UiTextTweens.h"

#include <cmath>

#include "engine/base/TextFormat.h"
#include "engine/ui/Label.h"

namespace ui {

engine::Tween UiTextTweens::DoPartialCounter(engine::Label& target, int32_t previous, int32_t next, std::string format,
                                             std::string immutablePart, bool addThousandsSeparator,
                                             const engine::Culture* culture) {
  const engine::Culture& numbers = culture ? *culture : engine::Culture::Invariant();
  // The culture is captured by reference and has to outlive the tween; the strings move into the
  // callback.
  auto write = [&target, &numbers, format = std::move(format), immutablePart = std::move(immutablePart),
                addThousandsSeparator](int value) {
    const std::string number =
        addThousandsSeparator ? engine::FormatNumber(value, "N0", numbers) : std::to_string(value);
    target.SetText(engine::Format(format, number, immutablePart));
  };
  // Subtracting as double keeps distant values from overflowing: 20 to 50 gives 30 * 0.1 = 3
  // seconds.
  const double seconds = std::abs(double{1} * next - previous) * 0.1;
  return engine::TweenTo<int>(
             &target, [previous] { return previous; }, std::move(write), next, static_cast<float>(seconds))
      .From(previous)
      .SetEase(engine::Ease::Linear);
}

}  // namespace ui
