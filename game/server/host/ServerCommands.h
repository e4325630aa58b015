#pragma once

#include "game/server/host/Signals.h"

class InjectionBinder;

// The commands that handle the signals of the server's start-up.

// Logs the server's version and command line.
class PlayFabServerStartupCommand
{
public:
	explicit PlayFabServerStartupCommand(const InjectionBinder& inBinder);
	void Execute();

private:
	LogSignal& m_Logger;
};

// Empty: matchmaking and the host's service manager need nothing here yet.
class PlayFabServerShutdownCommand
{
public:
	explicit PlayFabServerShutdownCommand(const InjectionBinder&) {}
	void Execute() {}
};

class SetupNetSessioningCommand
{
public:
	explicit SetupNetSessioningCommand(const InjectionBinder&) {}
	void Execute() {}
};

// Writes to the log and, if the settings name one, to a separate file.
class LogSignalCommand
{
public:
	explicit LogSignalCommand(const InjectionBinder& inBinder);
	void Execute(LoggerTypes inType, const LogMessage& inMessage);

private:
	void Add(const char* inMark, const std::string& inText);
	void WriteFile();

	ServerSettingsData& m_Settings;
	LoggerTypes m_Type = LoggerTypes::Info;
};
