#include "game/server/host/ServerCommands.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/server/host/Context.h"
#include "game/server/host/ServerSettingsData.h"

#include <algorithm>
#include <fstream>
#include <iterator>

using engine::Log;

namespace
{

// Contains no secrets: those come from the environment.
std::string CommandLine()
{
	std::ifstream file("/proc/self/cmdline", std::ios::binary);
	std::string line((std::istreambuf_iterator<char>(file)), {});
	std::replace(line.begin(), line.end(), '\0', ' ');
	return std::string(DataParsing::Trim(line));
}

} // namespace

PlayFabServerStartupCommand::PlayFabServerStartupCommand(const InjectionBinder& inBinder)
    : m_Logger(inBinder.GetInstance<LogSignal>())
{
}

void PlayFabServerStartupCommand::Execute()
{
	m_Logger(LoggerTypes::Info, "PlayFab Server Startup Command");
	if (const std::optional<std::string> revision = engine::Resources::Text("SVNRevision"))
	{
		Log::Information("SVN revision: " + std::string(DataParsing::Trim(*revision)));
	}
	const std::string hash = NetHashLoader::LoadHashFromResource();
	Log::Information(hash.empty() ? "Net hash is null!" : "Net dll hash: " + hash);
	Log::Information("Application command line: " + CommandLine());
}

LogSignalCommand::LogSignalCommand(const InjectionBinder& inBinder)
    : m_Settings(inBinder.GetInstance<ServerSettingsData>())
{
}

void LogSignalCommand::Execute(LoggerTypes inType, const LogMessage& inMessage)
{
	m_Type = inType;
	switch (inType)
	{
	case LoggerTypes::Info:
		Add("Info: ", inMessage.Text);
		break;
	case LoggerTypes::Warning:
		Add("Warning: ", inMessage.Text);
		break;
	case LoggerTypes::Error:
		Add("Status: ", inMessage.Text);
		Add("Status-Stack: ", inMessage.Origin);
		break;
	}
	WriteFile();
}

void LogSignalCommand::Add(const char* inMark, const std::string& inText)
{
	constexpr engine::LogLevel LEVELS[] = {engine::LogLevel::Information, engine::LogLevel::Warning,
	                                       engine::LogLevel::Error};
	Log::Write(LEVELS[static_cast<int>(m_Type)], inMark + inText);
	m_Settings.LogEntries.push_back(inMark + inText);
}

void LogSignalCommand::WriteFile()
{
	if (m_Settings.IsCustomLogFile && !m_Settings.LogFilePath.empty())
	{
		std::ofstream file(m_Settings.LogFilePath, std::ios::app);
		for (const std::string& entry : m_Settings.LogEntries)
		{
			file << entry << '\n';
		}
	}
	m_Settings.LogEntries.clear();
}
