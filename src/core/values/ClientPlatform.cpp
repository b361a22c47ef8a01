/*
 * Translates the engine's platform into the enum that the services use, and gives each enum value
 * the name under which the type system knows it.
 */
#include "core/values/ClientPlatform.h"

#include "engine/platform/Platform.h"
#include "engine/types/TypeBuilder.h"

namespace core {

void Describe(engine::TypeBuilder<ClientPlatform>& t) {
  t.Value("Unknown", ClientPlatform::Unknown)
      .Value("Android", ClientPlatform::Android)
      .Value("Windows", ClientPlatform::Windows)
      .Value("Linux", ClientPlatform::Linux)
      .Value("OSX", ClientPlatform::OSX)
      .Value("IOS", ClientPlatform::IOS);
}

ClientPlatform GetClientPlatform() {
  // Without a default label, compilers can warn when the engine gains a platform that has no case
  // here. Such a value would fall out of the switch and yield Unknown.
  switch (engine::Platform()) {
    case engine::PlatformKind::Android:
      return ClientPlatform::Android;
    case engine::PlatformKind::Windows:
      return ClientPlatform::Windows;
    case engine::PlatformKind::Linux:
      return ClientPlatform::Linux;
    case engine::PlatformKind::MacOs:
      return ClientPlatform::OSX;
    case engine::PlatformKind::IOs:
      return ClientPlatform::IOS;
    case engine::PlatformKind::Unknown:
      break;
  }
  return ClientPlatform::Unknown;
}

}  // namespace core
