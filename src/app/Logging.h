#pragma once

namespace app {

// Sends the program's log to the console and, once it is ready, to the crash reporter. Logs which program has started.
void ConfigureLogging();

}  // namespace app
