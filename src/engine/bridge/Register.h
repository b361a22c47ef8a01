/*
 * Declares the two functions that register the bridge's types and systems.
 */
#pragma once

namespace engine {

class SystemRegistry;
class TypeRegistry;

void RegisterBridgeTypes(TypeRegistry& r);
void RegisterBridgeSystems(SystemRegistry& r);

}  // namespace engine
