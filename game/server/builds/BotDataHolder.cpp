#include "game/server/builds/BotDataHolder.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/Time.h"
#include "game/core/text/TextValues.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <sstream>

namespace
{

constexpr double RANDOMIZATION_PERIOD = 120.0; // seconds

struct IconRange
{
	int Min;
	int End;
};
constexpr IconRange ICONS[] = {{5, 9}, {17, 21}};
constexpr int ICONS_PER_RANGE = 4;

std::unique_ptr<BotDataHolder>& TheInstance()
{
	static std::unique_ptr<BotDataHolder> instance;
	return instance;
}

void LogMissing()
{
	engine::Log::Error("BotDataHolder instance not Initialized");
}

} // namespace

BotDataHolder::BotDataHolder(std::string inHashBase, int inRandomSeed)
    : m_HashBase(std::move(inHashBase)), m_RandomSeed(inRandomSeed)
{
	Draw();
}

BotDataHolder* BotDataHolder::Instance()
{
	return TheInstance().get();
}

void BotDataHolder::UpdateInstance()
{
	std::string names;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		names += client->m_PlayerName;
	}
	if (Instance() != nullptr && Instance()->m_HashBase == names)
	{
		return;
	}
	const int period = static_cast<int>(engine::Time::Now() / RANDOMIZATION_PERIOD);
	const int seed = static_cast<int>(
	    std::hash<std::string>()(names + std::to_string(period) + ' ' + std::to_string(s_ServerNumber)));
	engine::Log::Information("BotDataHolder updating singleton random_seed == " + std::to_string(seed));
	TheInstance().reset(new BotDataHolder(std::move(names), seed));
}

void BotDataHolder::KeepInstance()
{
	if (Instance() == nullptr)
	{
		UpdateInstance();
	}
}

std::vector<std::string> BotDataHolder::LoadNames()
{
	std::vector<std::string> names;
	std::istringstream text(engine::Resources::Text(BotNamesResource).value_or(""));
	for (std::string name; std::getline(text, name, ';');)
	{
		names.emplace_back(DataParsing::Trim(name));
	}
	return names;
}

void BotDataHolder::Draw()
{
	engine::RandomSource random(static_cast<std::uint32_t>(m_RandomSeed));
	const std::vector<std::string> names = LoadNames();
	std::vector<int> taken;
	m_NameList.clear();
	while (!names.empty() && taken.size() < BotCount)
	{
		const int index = random.Range(0, static_cast<int>(names.size()));
		const bool isTaken = std::find(taken.begin(), taken.end(), index) != taken.end();
		// Allow duplicates if there are too few names.
		if (!isTaken || taken.size() >= names.size())
		{
			taken.push_back(index);
			m_NameList.push_back(names[static_cast<std::size_t>(index)]);
		}
	}
	m_IconIDList.clear();
	for (const IconRange& range : ICONS)
	{
		for (int i = 0; i < ICONS_PER_RANGE; ++i)
		{
			m_IconIDList.push_back(random.Range(range.Min, range.End));
		}
	}
}

int BotDataHolder::RandomSeed()
{
	if (Instance() == nullptr)
	{
		LogMissing();
		return 0;
	}
	return Instance()->m_RandomSeed;
}

const std::vector<std::string>& BotDataHolder::NameList()
{
	static const std::vector<std::string> NONE;
	if (Instance() == nullptr || Instance()->m_NameList.empty())
	{
		LogMissing();
		return NONE;
	}
	return Instance()->m_NameList;
}

const std::vector<int>& BotDataHolder::IconIDList()
{
	static const std::vector<int> NONE;
	return Instance() != nullptr ? Instance()->m_IconIDList : NONE;
}

void BotDataHolder::Initialize()
{
	if (Instance() != nullptr)
	{
		Instance()->Draw();
	}
}
