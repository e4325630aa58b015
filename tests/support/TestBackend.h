#pragma once

#include "service/Backend.h"
#include "service/Json.h"

#include <nlohmann/json.hpp>

#include <functional>
#include <memory>
#include <string>

// A backend without a network, on a folder of its own, whose clock the test sets.
class TestBackend
{
public:
	static constexpr const char* MATCHMAKING_KEY = "matchmaking-key-of-tests";
	static constexpr const char* TITLE_KEY = "title-secret-key-of-tests";

	// What a function gives when the player may not do that.
	static inline const service::Json REFUSED = {{"Error", true}};

	struct Answer
	{
		int Status = 0;
		std::string Text;
		service::Json Body; // null when it is none
	};
	struct Player
	{
		std::string Ticket;
		std::string Id;
	};

	explicit TestBackend(std::string inFolder = {});
	~TestBackend();

	service::Backend& Service() { return *m_Backend; }
	// The network address that all requests come from; none is this machine.
	void CallFrom(std::string inAddress) { m_Caller = std::move(inAddress); }
	const std::string& Folder() const { return m_Folder; }
	// As after a crash: what was answered is there.
	void StartAnew() { StartWith(m_Data); }
	// The same, after the host has changed the content.
	void StartWith(const std::string& inDataFolder);
	void Pass(service::Milliseconds inTime);
	// Does what the backend does each second.
	void Tick();

	// With his basic data; each device is another player.
	Player Login(const std::string& inDevice);
	Answer Request(const std::string& inMethod, const std::string& inPath, const std::string& inBody,
	               const std::string& inHeader = {}, const std::string& inValue = {}, const std::string& inId = {});
	Answer Call(const Player& inPlayer, const std::string& inOperation, const service::Json& inRequest,
	            const std::string& inId = {});
	// What a function gives; its parameter may be any JSON.
	service::Json Run(const Player& inPlayer, const std::string& inFunction, const service::Json& inParameter);
	service::Json RunAsServer(const std::string& inFunction, const service::Json& inParameter);
	// All that the player's program would load.
	service::Json Load(const Player& inPlayer);
	// His read-only data by key, read as JSON.
	service::Json ReadOnly(const Player& inPlayer, const std::string& inKey);
	int Money(const Player& inPlayer, const std::string& inCurrency);
	// Puts him where a test begins.
	void Change(const Player& inPlayer, const std::function<void(service::Account&)>& inChange);

private:
	std::string m_Folder;
	std::string m_Data;
	std::unique_ptr<service::Backend> m_Backend;
	service::Milliseconds m_Ahead = 0;
	std::string m_Caller;
};
