/*
 * Turns the compiler's type names into readable ones with dots as separators.
 */
#include "engine/core/TypeNames.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace engine
{

std::string FullTypeName(const std::type_info& inType)
{
	int status = 0;
	// The demangled text is allocated with malloc, hence free. On failure it is null, and the raw
	// name is used.
	const std::unique_ptr<char, decltype(&std::free)> plain(
	    abi::__cxa_demangle(inType.name(), nullptr, nullptr, &status), &std::free);
	std::string name = plain != nullptr ? plain.get() : inType.name();
	for (std::size_t colons = name.find("::"); colons != std::string::npos; colons = name.find("::", colons))
	{
		name.replace(colons, 2, ".");
	}
	return name;
}

std::string ShortTypeName(const std::type_info& inType)
{
	const std::string name = FullTypeName(inType);
	// Without a dot, npos + 1 wraps to 0 and keeps the whole name.
	return name.substr(name.rfind('.') + 1);
}

} // namespace engine
