#pragma once

#include <string>

namespace engine
{
class Component;
}

namespace Checking
{

// For what must be there: throws when it is not, and switches off the component that can't work without it.
void NullCheck(const void* inObject, const std::string& inDescription, engine::Component* inScript = nullptr);

} // namespace Checking
