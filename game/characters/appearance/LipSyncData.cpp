#include "game/characters/appearance/LipSyncData.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Unicode.h"
#include "game/characters/voice/SpeechManager.h"

#include <charconv>
#include <optional>
#include <sstream>
#include <system_error>

using LipState = LipSyncData::LipState;

namespace
{

std::optional<int> ParseMilliseconds(std::string_view inText)
{
	int value = 0;
	const std::string_view text = engine::Trim(inText);
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
	return error == std::errc() && end == text.data() + text.size() && !text.empty() ? std::optional(value)
	                                                                                 : std::nullopt;
}

void WarnOfLine(const char* inFault, const std::string& inLine)
{
	engine::Log::Warning("possibly damaged lipsync data line " + std::string(inFault) + inLine);
}

LipState ParseLip(std::string_view inName, const std::string& inLine)
{
	if (inName == "x")
	{
		return LipState::Rest;
	}
	const std::optional<LipState> lip = engine::EnumFromName<LipState>(inName);
	if (!lip)
	{
		WarnOfLine("(unknown phoneme) ", inLine);
	}
	return lip.value_or(LipState::Rest);
}

} // namespace

std::shared_ptr<LipSyncData> LipSyncData::FromResource(const std::string& inPath)
{
	std::optional<std::string> text = engine::Resources::Text(inPath);
	if (!text)
	{
		text = engine::Resources::Text(inPath + SpeechManager::SpeechIdSuffix());
	}
	if (!text)
	{
		engine::Log::Warning("Can't load resource lipsync file " + inPath);
		return nullptr;
	}
	return FromString(*text);
}

std::shared_ptr<LipSyncData> LipSyncData::FromString(const std::string& inText)
{
	auto data = std::make_shared<LipSyncData>();
	if (!data->Parse(inText))
	{
		engine::Log::Error("Lip sync parsing failed for string: " + inText);
		return nullptr;
	}
	return data;
}

bool LipSyncData::Parse(const std::string& inText)
{
	std::istringstream lines(inText);
	for (std::string line; std::getline(lines, line);)
	{
		if (!engine::Trim(line).empty())
		{
			ParseLine(line);
		}
	}
	return !m_AllFrames.empty();
}

void LipSyncData::ParseLine(const std::string& inLine)
{
	std::vector<std::string> fields;
	std::istringstream parts(inLine + ";");
	for (std::string field; std::getline(parts, field, ';');)
	{
		fields.push_back(field);
	}
	if (fields.size() != 3)
	{
		WarnOfLine("", inLine);
		return;
	}
	const std::optional<int> start = ParseMilliseconds(fields[0]);
	const std::optional<int> end = ParseMilliseconds(fields[1]);
	if (!start || !end)
	{
		WarnOfLine(!start ? "(start time value) " : "(end time value) ", inLine);
		return;
	}
	const LipSyncFrame frame{static_cast<float>(*start) / 1000.0f, static_cast<float>(*end) / 1000.0f,
	                         ParseLip(engine::Trim(fields[2]), inLine)};
	if (!m_AllFrames.empty() && frame.m_StartTime < m_AllFrames.back().m_EndTime)
	{
		engine::Log::Warning("Possibly damaged lipsync data, next frame lower start time then end time, line " +
		                     inLine);
	}
	m_AllFrames.push_back(frame);
}

LipState LipSyncData::EvalTime(float inSeconds)
{
	if (inSeconds < 0.0f || inSeconds > Length())
	{
		return LipState::Rest;
	}
	for (std::size_t i = 0; i < m_AllFrames.size(); ++i)
	{
		const LipSyncFrame& frame = m_AllFrames[m_CurrentFrame];
		if (inSeconds > frame.m_EndTime)
		{
			m_CurrentFrame = (m_CurrentFrame + 1) % m_AllFrames.size();
		}
		if (inSeconds >= frame.m_StartTime)
		{
			return frame.m_Lip;
		}
		m_CurrentFrame = (m_CurrentFrame + m_AllFrames.size() - 1) % m_AllFrames.size();
	}
	engine::Log::Warning("Sanity check in lipsync, probably damaged data!");
	return LipState::Rest;
}
