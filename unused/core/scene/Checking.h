#pragma once

#include <string>

namespace engine
{
class Component;
}

namespace Checking
{

// Throws if the object is nullptr, and disables the component that needs it.
void NullCheck(const void* inObject, const std::string& inDescription, engine::Component* inScript = nullptr);

} // namespace Checking
