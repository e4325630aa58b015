#pragma once

#include "game/server/host/Signals.h"

class InjectionBinder;

// What the signals of the server's start-up set off.

// Tells the log what this server is.
class PlayFabServerStartupCommand
{
public:
	explicit PlayFabServerStartupCommand(const InjectionBinder& inBinder);
	void Execute();

private:
	LogSignal& m_Logger;
};

// Matchmaking and the host's service manager need nothing here yet.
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

// Writes into the log and, when the settings name one, into a file of its own.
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
