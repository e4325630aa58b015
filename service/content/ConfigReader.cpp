#include "service/content/ConfigReader.h"

#include <algorithm>
#include <stdexcept>

namespace service
{

ConfigReader& ConfigReader::Read(const std::string& inKey, const Reader& inRead)
{
	m_Known.push_back(inKey);
	ReadNamed(inKey, [&] {
		if (!m_Object.contains(inKey))
		{
			throw std::runtime_error("it is missing");
		}
		inRead(m_Object.at(inKey));
	});
	return *this;
}

void ConfigReader::RejectUnknownKeys() const
{
	for (const auto& [key, value] : m_Object.items())
	{
		if (std::find(m_Known.begin(), m_Known.end(), key) == m_Known.end())
		{
			throw std::runtime_error("unknown key '" + key + "'");
		}
	}
}

void ReadNamed(const std::string& inName, const std::function<void()>& inRead)
{
	try
	{
		inRead();
	}
	catch (const std::exception& error)
	{
		// Hosts don't need the error code of the JSON library.
		const std::string complaint = error.what();
		const std::size_t mark = complaint.starts_with("[json.exception") ? complaint.find("] ") + 2 : 0;
		throw std::runtime_error(inName + ": " + complaint.substr(mark));
	}
}

} // namespace service
