#pragma once

#include "game/core/data/JsonRecord.h"
#include "service/Document.h"

#include <nlohmann/json.hpp>

#include <functional>
#include <string>
#include <vector>

namespace service
{

// Reads an object of a configuration file that hosts edit by hand. Unknown members are errors, because they are
// misspelt and would have no effect. Error messages contain the member's name.
class ConfigReader
{
public:
	using Reader = std::function<void(const Document&)>;

	explicit ConfigReader(const Document& inObject) : m_Object(inObject) {}

	// For required members.
	ConfigReader& Read(const std::string& inKey, const Reader& inRead);
	template <class T>
	ConfigReader& Read(const std::string& inKey, T& outValue)
	{
		return Read(inKey, [&](const Document& inValue) { outValue = JsonRecord::Parse<T>(inValue.dump()); });
	}
	template <class T>
	ConfigReader& Optional(const std::string& inKey, T& outValue)
	{
		m_Known.push_back(inKey);
		return m_Object.contains(inKey) ? Read(inKey, outValue) : *this;
	}
	void RejectUnknownKeys() const;

private:
	const Document& m_Object;
	std::vector<std::string> m_Known;
};

// Adds the name to the message of any exception.
void ReadNamed(const std::string& inName, const std::function<void()>& inRead);

} // namespace service
