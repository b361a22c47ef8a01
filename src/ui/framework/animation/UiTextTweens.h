#pragma once

#include <cstdint>
#include <string>

#include "engine/tween/Tween.h"

namespace engine {
struct Culture;
class Label;
}  // namespace engine

namespace ui::UiTextTweens {

// Counts a number in a label up or down, ten units a second. In the format, {0} is the number and {1} the fixed part.
// The tween belongs to the label. With separators, the digits are grouped by the rules of the culture; null stands for
// the invariant culture.
engine::Tween DoPartialCounter(engine::Label& target, int32_t previous, int32_t next, std::string format,
                               std::string immutablePart, bool addThousandsSeparator = false,
                               const engine::Culture* culture = nullptr);

}  // namespace ui::UiTextTweens
