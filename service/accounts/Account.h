#pragma once

#include "service/Clock.h"
#include "service/Document.h"
#include "service/accounts/PlayerId.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace service
{

class Calendar;
class Content;
class Database;

// What all game rules share while a request is handled.
struct RequestContext
{
	Database& Data;
	const Content& GameContent;
	const Calendar& Periods;
	Milliseconds Now = 0;
};

// A player's items, currencies and progress during a request. The rules change this copy; only `Save` writes it to the
// database.
class Account
{
public:
	struct Card
	{
		std::string Item;
		int Place = 0; // position in the order of acquisition
		int Uses = 0;  // all copies ever received
		int Level = 1;
		int Spent = 0; // copies used up for levels
		bool IsChanged = false;

		int Free() const { return Uses - Spent; }
	};

	Account(const RequestContext& inContext, PlayerId inPlayer);

	bool Exists() const { return m_Exists; }
	PlayerId Id() const { return m_Player; }
	std::string IdText() const { return PlayerIdText(m_Player); }
	Milliseconds Created() const { return m_Created; }
	const std::string& Name() const { return m_Name; }
	const std::string& Icon() const { return m_Icon; }

	// --- Money ---
	std::int64_t Cash() const { return m_Cash; }
	std::int64_t Gold() const { return m_Gold; }
	// Returns false and takes nothing if the balance is too low.
	bool Pay(std::int64_t inCash, std::int64_t inGold);
	void Earn(std::int64_t inCash, std::int64_t inGold);
	// inCurrency is "CA" (cash) or "GO" (gold).
	void Earn(std::string_view inCurrency, std::int64_t inAmount);

	// --- Cards ---
	std::vector<Card>& Cards();
	Card* FindCard(std::string_view inItem);
	bool Owns(std::string_view inItem) { return FindCard(inItem) != nullptr; }
	void AddCards(const std::string& inItem, int inCount);

	// --- Data that only the rules write, by key; players can read it unless the key begins with "_" ---
	bool HasValue(std::string_view inKey) { return FindValue(inKey) != nullptr; }
	std::int64_t Number(std::string_view inKey, std::int64_t inDefault = 0);
	void SetNumber(std::string_view inKey, std::int64_t inValue);
	// Returns JSON null if the key is unknown.
	Document Value(std::string_view inKey);
	void SetValue(std::string_view inKey, const Document& inValue);
	// --- Data that the player's client writes ---
	void SetOwnValue(std::string_view inKey, std::string inText);

	struct StoredValue
	{
		std::string Text;
		bool IsOwn = false;
		Milliseconds Updated = 0;
		bool IsChanged = false;
	};
	const std::map<std::string, StoredValue, std::less<>>& Values();

	// --- Statistics of the current day, week or season ---
	int Statistic(std::string_view inName);
	bool HasStatistic(std::string_view inName);
	void SetStatistic(std::string_view inName, int inValue);

	struct StoredStatistic
	{
		int Version = 0;
		int Value = 0;
		bool IsChanged = false;
	};
	const std::map<std::string, StoredStatistic, std::less<>>& Statistics();

	void Save();

private:
	const StoredValue* FindValue(std::string_view inKey);
	void Store(std::string_view inKey, std::string inText, bool inIsOwn);
	void LoadValues();
	void LoadCards();
	void LoadStatistics();

	const RequestContext& m_Context;
	PlayerId m_Player;
	bool m_Exists = false;
	Milliseconds m_Created = 0;
	std::string m_Name;
	std::string m_Icon;
	std::int64_t m_Cash = 0;
	std::int64_t m_Gold = 0;
	bool m_IsMoneyChanged = false;

	bool m_HasValues = false;
	bool m_HasCards = false;
	bool m_HasStatistics = false;
	std::map<std::string, StoredValue, std::less<>> m_Values;
	std::vector<Card> m_Cards;
	std::map<std::string, StoredStatistic, std::less<>> m_Statistics;
};

} // namespace service
