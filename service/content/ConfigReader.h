#pragma once

#include "game/core/data/JsonRecord.h"
#include "service/Json.h"

#include <nlohmann/json.hpp>

#include <functional>
#include <string>
#include <vector>

namespace service
{

// An object in a file that hosts change by hand. Its reader names all members that there are, for any other one is
// misspelt, and would change nothing. Whatever is wrong with a member is told with its name.
class ConfigReader
{
public:
	using Reader = std::function<void(const Json&)>;

	explicit ConfigReader(const Json& inObject) : m_Object(inObject) {}

	// Those that must be there.
	ConfigReader& Read(const std::string& inKey, const Reader& inRead);
	template <class T>
	ConfigReader& Read(const std::string& inKey, T& outValue)
	{
		return Read(inKey, [&](const Json& inValue) { outValue = JsonRecord::Parse<T>(inValue.dump()); });
	}
	template <class T>
	ConfigReader& Optional(const std::string& inKey, T& outValue)
	{
		m_Known.push_back(inKey);
		return m_Object.contains(inKey) ? Read(inKey, outValue) : *this;
	}
	void RejectUnknownKeys() const;

private:
	const Json& m_Object;
	std::vector<std::string> m_Known;
};

// Whatever it throws is told with that name.
void ReadNamed(const std::string& inName, const std::function<void()>& inRead);

} // namespace service
