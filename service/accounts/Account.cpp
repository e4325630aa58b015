#include "service/accounts/Account.h"

#include "service/accounts/Calendar.h"
#include "service/storage/Database.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <functional>
#include <limits>
#include <utility>

namespace service
{

namespace
{

// Limit of a balance.
constexpr std::int64_t MAX_MONEY = std::numeric_limits<std::int32_t>::max();

} // namespace

Account::Account(const RequestContext& inContext, PlayerId inPlayer) : m_Context(inContext), m_Player(inPlayer)
{
	Rows rows = m_Context.Data.Query("SELECT created, name, icon, cash, gold FROM players WHERE id=?", m_Player);
	if (rows.Next())
	{
		m_Exists = true;
		m_Created = rows.Number(0);
		m_Name = rows.Text(1);
		m_Icon = rows.Text(2);
		m_Cash = rows.Number(3);
		m_Gold = rows.Number(4);
	}
}

bool Account::Pay(std::int64_t inCash, std::int64_t inGold)
{
	if (inCash < 0 || inGold < 0 || m_Cash < inCash || m_Gold < inGold)
	{
		return false;
	}
	m_Cash -= inCash;
	m_Gold -= inGold;
	m_IsMoneyChanged = true;
	return true;
}

void Account::Earn(std::int64_t inCash, std::int64_t inGold)
{
	m_Cash = std::min(m_Cash + inCash, MAX_MONEY);
	m_Gold = std::min(m_Gold + inGold, MAX_MONEY);
	m_IsMoneyChanged = true;
}

void Account::Earn(std::string_view inCurrency, std::int64_t inAmount)
{
	Earn(inCurrency == "CA" ? inAmount : 0, inCurrency == "GO" ? inAmount : 0);
}

void Account::LoadCards()
{
	m_HasCards = true;
	Rows rows = m_Context.Data.Query("SELECT item, place, uses, level, spent FROM cards WHERE player=?", m_Player);
	while (rows.Next())
	{
		m_Cards.push_back({rows.Text(0), static_cast<int>(rows.Number(1)), static_cast<int>(rows.Number(2)),
		                   static_cast<int>(rows.Number(3)), static_cast<int>(rows.Number(4))});
	}
	std::sort(m_Cards.begin(), m_Cards.end(),
	          [](const Card& inOne, const Card& inOther) { return inOne.Place < inOther.Place; });
}

std::vector<Account::Card>& Account::Cards()
{
	if (!m_HasCards)
	{
		LoadCards();
	}
	return m_Cards;
}

Account::Card* Account::FindCard(std::string_view inItem)
{
	const auto found =
	    std::find_if(Cards().begin(), Cards().end(), [&](const Card& inCard) { return inCard.Item == inItem; });
	return found != m_Cards.end() ? &*found : nullptr;
}

void Account::AddCards(const std::string& inItem, int inCount)
{
	Card* card = FindCard(inItem);
	if (card == nullptr)
	{
		const int place = m_Cards.empty() ? 0 : m_Cards.back().Place + 1;
		card = &m_Cards.emplace_back(Card{.Item = inItem, .Place = place});
	}
	card->Uses += inCount;
	card->IsChanged = true;
}

void Account::LoadValues()
{
	m_HasValues = true;
	Rows rows = m_Context.Data.Query("SELECT key, value, is_own, updated FROM player_data WHERE player=?", m_Player);
	while (rows.Next())
	{
		m_Values[rows.Text(0)] = {rows.Text(1), rows.Number(2) != 0, rows.Number(3)};
	}
}

const std::map<std::string, Account::StoredValue, std::less<>>& Account::Values()
{
	if (!m_HasValues)
	{
		LoadValues();
	}
	return m_Values;
}

const Account::StoredValue* Account::FindValue(std::string_view inKey)
{
	const auto found = Values().find(inKey);
	return found != m_Values.end() ? &found->second : nullptr;
}

std::int64_t Account::Number(std::string_view inKey, std::int64_t inDefault)
{
	const StoredValue* value = FindValue(inKey);
	std::int64_t number = inDefault;
	if (value != nullptr)
	{
		std::from_chars(value->Text.data(), value->Text.data() + value->Text.size(), number);
	}
	return number;
}

Document Account::Value(std::string_view inKey)
{
	const StoredValue* value = FindValue(inKey);
	return value != nullptr ? Document::parse(value->Text) : Document();
}

void Account::Store(std::string_view inKey, std::string inText, bool inIsOwn)
{
	const StoredValue* old = FindValue(inKey);
	if (old == nullptr || old->Text != inText)
	{
		m_Values[std::string(inKey)] = {std::move(inText), inIsOwn, m_Context.Now, true};
	}
}

void Account::SetNumber(std::string_view inKey, std::int64_t inValue)
{
	Store(inKey, std::to_string(inValue), false);
}

void Account::SetValue(std::string_view inKey, const Document& inValue)
{
	Store(inKey, inValue.dump(), false);
}

void Account::SetOwnValue(std::string_view inKey, std::string inText)
{
	Store(inKey, std::move(inText), true);
}

void Account::LoadStatistics()
{
	m_HasStatistics = true;
	Rows rows = m_Context.Data.Query("SELECT name, version, value FROM statistics WHERE player=?", m_Player);
	while (rows.Next())
	{
		const std::string name = rows.Text(0);
		const auto version = static_cast<int>(rows.Number(1));
		if (version == m_Context.Periods.Version(name, m_Context.Now))
		{
			m_Statistics[name] = {version, static_cast<int>(rows.Number(2))};
		}
	}
}

const std::map<std::string, Account::StoredStatistic, std::less<>>& Account::Statistics()
{
	if (!m_HasStatistics)
	{
		LoadStatistics();
	}
	return m_Statistics;
}

bool Account::HasStatistic(std::string_view inName)
{
	return Statistics().contains(inName);
}

int Account::Statistic(std::string_view inName)
{
	const auto found = Statistics().find(inName);
	return found != m_Statistics.end() ? found->second.Value : 0;
}

void Account::SetStatistic(std::string_view inName, int inValue)
{
	if (!HasStatistic(inName) || Statistic(inName) != inValue)
	{
		m_Statistics[std::string(inName)] = {m_Context.Periods.Version(inName, m_Context.Now), inValue, true};
	}
}

void Account::Save()
{
	if (std::exchange(m_IsMoneyChanged, false))
	{
		m_Context.Data.ExecuteUpdate("UPDATE players SET cash=?, gold=? WHERE id=?", m_Cash, m_Gold, m_Player);
	}
	for (Card& card : m_Cards)
	{
		if (std::exchange(card.IsChanged, false))
		{
			m_Context.Data.ExecuteUpdate(
			    "INSERT OR REPLACE INTO cards (player, item, place, uses, level, spent) VALUES (?,?,?,?,?,?)", m_Player,
			    card.Item, card.Place, card.Uses, card.Level, card.Spent);
		}
	}
	for (auto& [key, value] : m_Values)
	{
		if (std::exchange(value.IsChanged, false))
		{
			m_Context.Data.ExecuteUpdate(
			    "INSERT OR REPLACE INTO player_data (player, key, is_own, value, updated) VALUES (?,?,?,?,?)", m_Player,
			    key, value.IsOwn ? 1 : 0, value.Text, value.Updated);
		}
	}
	for (auto& [name, statistic] : m_Statistics)
	{
		if (std::exchange(statistic.IsChanged, false))
		{
			m_Context.Data.ExecuteUpdate(
			    "INSERT OR REPLACE INTO statistics (player, name, version, value) VALUES (?,?,?,?)", m_Player, name,
			    statistic.Version, statistic.Value);
			// The leaderboard of the previous period is still available.
			m_Context.Data.ExecuteUpdate("DELETE FROM statistics WHERE player=? AND name=? AND version<?", m_Player,
			                             name, statistic.Version - 1);
		}
	}
}

} // namespace service
