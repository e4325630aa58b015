#pragma once

#include "engine/core/Log.h"

#include <algorithm>
#include <string>
#include <vector>

// Collects all log lines while it exists.
class LogLines
{
public:
	LogLines()
	{
		engine::Log::SetSink([this](engine::LogLevel inLevel, std::string_view inText) {
			m_All.emplace_back(inText);
			if (inLevel != engine::LogLevel::Information)
			{
				m_Complaints.emplace_back(inText);
			}
		});
	}
	~LogLines() { engine::Log::SetSink({}); }
	LogLines(const LogLines&) = delete;
	LogLines& operator=(const LogLines&) = delete;

	const std::vector<std::string>& All() const { return m_All; }
	// Warnings and errors.
	const std::vector<std::string>& Complaints() const { return m_Complaints; }
	bool Has(std::string_view inText) const { return std::find(m_All.begin(), m_All.end(), inText) != m_All.end(); }
	void Clear()
	{
		m_All.clear();
		m_Complaints.clear();
	}

private:
	std::vector<std::string> m_All;
	std::vector<std::string> m_Complaints;
};
