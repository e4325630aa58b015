#pragma once

#include "service/Backend.h"
#include "service/Document.h"

#include <nlohmann/json.hpp>

#include <functional>
#include <map>
#include <memory>
#include <string>

// The real backend code without a network, with a folder of its own and an adjustable clock.
class TestBackend
{
public:
	static constexpr const char* MATCHMAKING_KEY = "matchmaking-key-of-tests";
	static constexpr const char* TITLE_KEY = "title-secret-key-of-tests";

	// The result of a function that the player may not use.
	static inline const service::Document REFUSED = {{"Error", true}};

	struct Answer
	{
		int Status = 0;
		std::string Text;
		service::Document Body; // null if the text isn't JSON
	};
	struct Player
	{
		std::string Ticket;
		std::string Id;
	};

	explicit TestBackend(std::string inFolder = {});
	~TestBackend();

	service::Backend& Service() { return *m_Backend; }
	// Sets the network address of all following requests. Empty: this machine.
	void CallFrom(std::string inAddress) { m_Caller = std::move(inAddress); }
	// Sets an HTTP header of all following requests.
	void SetHeader(const std::string& inName, std::string inValue) { m_Headers[inName] = std::move(inValue); }
	const std::string& Folder() const { return m_Folder; }
	// Restarts the backend as after a crash. All confirmed writes must survive.
	void Restart() { StartWith(m_Data); }
	// Restarts the backend with changed content, as a host would.
	void StartWith(const std::string& inDataFolder);
	void Pass(service::Milliseconds inTime);
	// Does the backend's work of each second.
	void Tick();

	// Logs in and creates the player's basic data. Each device is another player.
	Player Login(const std::string& inDevice);
	Answer Request(const std::string& inMethod, const std::string& inPath, const std::string& inBody,
	               const std::string& inHeader = {}, const std::string& inValue = {}, const std::string& inId = {});
	Answer Call(const Player& inPlayer, const std::string& inOperation, const service::Document& inRequest,
	            const std::string& inId = {});
	// Returns the result of a function, whose parameter may be any JSON.
	service::Document Run(const Player& inPlayer, const std::string& inFunction, const service::Document& inParameter);
	service::Document RunAsServer(const std::string& inFunction, const service::Document& inParameter);
	// Returns all data that the player's client would load.
	service::Document Load(const Player& inPlayer);
	// Returns a value of the player's read-only data, parsed as JSON.
	service::Document ReadOnly(const Player& inPlayer, const std::string& inKey);
	int Money(const Player& inPlayer, const std::string& inCurrency);
	// Changes the account directly, to set up a test.
	void Change(const Player& inPlayer, const std::function<void(service::Account&)>& inChange);

private:
	std::string m_Folder;
	std::string m_Data;
	std::unique_ptr<service::Backend> m_Backend;
	service::Milliseconds m_Ahead = 0;
	std::string m_Caller;
	std::map<std::string, std::string> m_Headers;
};
