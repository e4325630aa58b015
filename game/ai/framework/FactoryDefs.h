#pragma once

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

class BaseMemory;
class IBehavior;
class IDesire;

// Factories that create nodes from the elements of a brain definition.
namespace FactoryDefs
{

// Attributes with this word in their name are passed to the node.
inline constexpr std::string_view PARAMETER_WORD = "Parameter";

using Parameters = std::map<std::string, std::string>;
using CreateDesireDelegate = std::function<std::unique_ptr<IDesire>(const Parameters&, BaseMemory&)>;
using CreateBehaviorDelegate = std::function<std::unique_ptr<IBehavior>(const Parameters&, BaseMemory&)>;

// Throws if the text isn't exactly one value of that type. Spaces around it are allowed.
bool ReadParameter(std::string_view inText, bool);
int ReadParameter(std::string_view inText, int);
float ReadParameter(std::string_view inText, float);
std::string ReadParameter(std::string_view inText, const std::string&);

template <class T>
T GetParameterOptional(const std::string& inParameterName, const Parameters& inParameters, T inDefault)
{
	const auto found = inParameters.find(inParameterName);
	return found != inParameters.end() ? ReadParameter(found->second, inDefault) : inDefault;
}

template <class T>
T GetParameter(const std::string& inParameterName, const Parameters& inParameters)
{
	if (!inParameters.contains(inParameterName))
	{
		throw std::invalid_argument("Parameter " + inParameterName + " doesn't exist");
	}
	return GetParameterOptional(inParameterName, inParameters, T());
}

} // namespace FactoryDefs
