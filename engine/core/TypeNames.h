#pragma once

#include <string>
#include <typeinfo>

namespace engine
{

// A class's name as in the source, with dots between namespaces: "Abilities.AbilitiesManager".
std::string FullTypeName(const std::type_info& inType);
// A class's name without its namespaces: "AbilitiesManager".
std::string ShortTypeName(const std::type_info& inType);

} // namespace engine
