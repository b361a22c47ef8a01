#pragma once

namespace engine {

// On entities that neither move nor change for a while, such as things that lie on the ground. The world then passes
// over their matrix, the scene object that follows them and their row in snapshots, and their body counts as still,
// whatever its velocity. Add it only when these are up to date: a tick after the last change. Remove it before the next
// change.
struct AtRest {
  static constexpr bool kIsCopied = false;
};

}  // namespace engine
