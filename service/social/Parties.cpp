#include "service/social/Parties.h"

#include "service/Document.h"
#include "service/Secrets.h"
#include "service/storage/Database.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <utility>

namespace service
{

// Members poll every few seconds, but may be away for a moment.
constexpr Milliseconds MEMBER_TIMEOUT = MINUTE;
// Invited players may read the invitation this late.
constexpr Milliseconds LEFT_PARTY_RETENTION = MINUTE;

bool Party::Has(PlayerId inPlayer) const
{
	return std::any_of(Members.begin(), Members.end(),
	                   [&](const Member& inMember) { return inMember.Player == inPlayer; });
}

bool Party::MarkSeen(PlayerId inPlayer, std::string_view inNetHash)
{
	const auto member = std::ranges::find(Members, inPlayer, &Member::Player);
	if (member == Members.end())
	{
		return false;
	}
	member->LastSeen = Clock::Steady();
	member->NetHash = inNetHash;
	return true;
}

void Parties::Load()
{
	std::unordered_map<PlayerId, Party::Member> old;
	for (const auto& [id, party] : std::exchange(m_Parties, {}))
	{
		for (const Party::Member& member : party.Members)
		{
			old[member.Player] = member;
		}
	}
	m_Members.clear();
	Rows rows = m_Database.Query("SELECT id, content FROM parties");
	while (rows.Next())
	{
		const Document stored = Document::parse(rows.Text(1));
		Party party{.Id = rows.Text(0),
		            .IsRanked = stored.at("IsRanked"),
		            .IsSearching = stored.at("IsSearching"),
		            .Match = stored.at("Match"),
		            .Members = {}};
		for (const Document& member : stored.at("Members"))
		{
			const PlayerId player = member.at(0);
			const Party::Member& known =
			    old.try_emplace(player, Party::Member{player, {}, Clock::Steady()}).first->second;
			party.Members.push_back({player, member.at(1), known.LastSeen, known.NetHash});
			m_Members[player] = party.Id;
		}
		m_Parties.emplace(party.Id, std::move(party));
	}
}

void Parties::Store(const Party& inParty)
{
	Document members = Document::array();
	for (const Party::Member& member : inParty.Members)
	{
		members.push_back(Document::array({member.Player, member.Record}));
	}
	const Document content = {{"IsRanked", inParty.IsRanked},
	                          {"IsSearching", inParty.IsSearching},
	                          {"Match", inParty.Match},
	                          {"Members", members}};
	m_Database.ExecuteUpdate("INSERT OR REPLACE INTO parties (id, content) VALUES (?,?)", inParty.Id, content.dump());
}

std::string Parties::GiveCode(PlayerId inPlayer)
{
	constexpr std::uint32_t CODES = 1'000'000;
	std::string& code = m_Codes[inPlayer];
	if (!m_NewCodes.Take(PlayerIdText(inPlayer), 1, Clock::Now()) && !code.empty())
	{
		return code;
	}
	const auto isTaken = [&](char inKind) { return m_Parties.contains(inKind + code); };
	constexpr std::string_view KINDS = "0123456789";
	do
	{
		code = std::to_string(CODES + Secrets::Random(CODES)).substr(1);
	} while (std::any_of(KINDS.begin(), KINDS.end(), isTaken));
	return code;
}

bool Parties::HasCodeFor(PlayerId inPlayer, std::string_view inId) const
{
	const auto code = m_Codes.find(inPlayer);
	return code != m_Codes.end() && inId.ends_with(code->second);
}

Party* Parties::Find(std::string_view inId)
{
	const auto found = m_Parties.find(std::string(inId));
	return found != m_Parties.end() ? &found->second : nullptr;
}

Party* Parties::Of(PlayerId inPlayer)
{
	const auto found = m_Members.find(inPlayer);
	return found != m_Members.end() ? Find(found->second) : nullptr;
}

Party& Parties::Create(const std::string& inId, bool inIsRanked, Party::Member inLeader)
{
	Leave(inLeader.Player);
	m_Members[inLeader.Player] = inId;
	Party& party = m_Parties[inId];
	party.Id = inId;
	party.IsRanked = inIsRanked;
	inLeader.LastSeen = Clock::Steady();
	party.Members.push_back(std::move(inLeader));
	Store(party);
	return party;
}

void Parties::Join(Party& inParty, Party::Member inMember)
{
	const std::string id = inParty.Id;
	if (!inParty.Has(inMember.Player))
	{
		Leave(inMember.Player); // closing their old party doesn't affect inParty
		m_Members[inMember.Player] = id;
		inMember.LastSeen = Clock::Steady();
		inParty.Members.push_back(std::move(inMember));
		Store(inParty);
	}
}

void Parties::Leave(PlayerId inPlayer)
{
	Party* party = Of(inPlayer);
	if (party == nullptr)
	{
		return;
	}
	if (party->Leader() == inPlayer)
	{
		Close(party->Id);
		return;
	}
	m_Members.erase(inPlayer);
	std::erase_if(party->Members, [&](const Party::Member& inMember) { return inMember.Player == inPlayer; });
	Store(*party);
}

void Parties::Close(const std::string& inId)
{
	const auto party = m_Parties.find(inId);
	if (party != m_Parties.end())
	{
		for (const Party::Member& member : party->second.Members)
		{
			m_Members.erase(member.Player);
		}
		if (!party->second.Match.empty())
		{
			m_LeftForMatch[inId] = Clock::Steady();
		}
		m_Database.ExecuteUpdate("DELETE FROM parties WHERE id=?", inId);
		m_Parties.erase(party);
	}
}

void Parties::Tick()
{
	std::vector<PlayerId> silent;
	for (const auto& [id, party] : m_Parties)
	{
		for (const Party::Member& member : party.Members)
		{
			if (Clock::Steady() - member.LastSeen > MEMBER_TIMEOUT)
			{
				silent.push_back(member.Player);
			}
		}
	}
	for (const PlayerId player : silent)
	{
		Leave(player);
	}
	std::erase_if(m_LeftForMatch,
	              [](const auto& inParty) { return Clock::Steady() - inParty.second > LEFT_PARTY_RETENTION; });
}

} // namespace service
