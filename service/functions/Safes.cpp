#include "service/functions/Safes.h"

#include "game/backend/rules/Prices.h"
#include "game/backend/rules/SafeRules.h"
#include "service/calls/Errors.h"
#include "service/content/Content.h"
#include "service/functions/Function.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <span>
#include <utility>

namespace service
{

SafeSlots::SafeSlots(const RequestContext& inContext, Account& inAccount) : m_Context(inContext), m_Account(inAccount)
{
	const Document safes = m_Account.Value("Safes");
	const Document drilling = m_Account.Value("Drilling");
	for (std::size_t i = 0; i < safes.size() && i < m_Slots.size(); ++i)
	{
		// If the host has removed this kind of safe or this rank, the last one replaces it.
		const int kind = std::min(safes[i].at("Id").get<int>(), m_Context.GameContent.SafeCount() - 1);
		const int rank = std::min(safes[i].at("Rank").get<int>(), m_Context.GameContent.RankCount() - 1);
		m_Slots[i] = {kind, rank, drilling.at("Slot" + std::to_string(i))};
	}
	if (drilling.is_object())
	{
		m_Drilling = drilling.at("Id");
		m_DrillStart = drilling.at("StartTime");
		if (m_DrillStart > m_Context.Now)
		{
			// The server's clock was ahead when the drill started. Otherwise the drill would take that much longer.
			m_DrillStart = m_Context.Now;
			Store();
		}
	}
	if (m_Drilling != NONE &&
	    m_Context.Now >=
	        m_DrillStart + m_Context.GameContent.Safe(m_Slots[static_cast<std::size_t>(m_Drilling)].SafeId).DrillTime)
	{
		FinishDrill();
	}
}

void SafeSlots::Store()
{
	Document safes = Document::array();
	Document drilling = {{"StartTime", m_DrillStart}, {"Id", m_Drilling}};
	for (std::size_t i = 0; i < m_Slots.size(); ++i)
	{
		safes.push_back({{"Id", m_Slots[i].SafeId}, {"Rank", m_Slots[i].Rank}});
		drilling["Slot" + std::to_string(i)] = m_Slots[i].IsDrilled;
	}
	m_Account.SetValue("Safes", safes);
	m_Account.SetValue("Drilling", drilling);
}

SafeSlots::Slot& SafeSlots::Filled(int inSlot)
{
	Enforce(inSlot >= 0 && inSlot < COUNT);
	Slot& slot = m_Slots[static_cast<std::size_t>(inSlot)];
	Enforce(slot.SafeId != NONE);
	return slot;
}

Milliseconds SafeSlots::TimeLeft(int inSlot)
{
	const Slot& slot = Filled(inSlot);
	const Milliseconds whole = m_Context.GameContent.Safe(slot.SafeId).DrillTime;
	return slot.IsDrilled       ? 0
	       : IsDrilling(inSlot) ? std::max<Milliseconds>(m_DrillStart + whole - m_Context.Now - TOLERANCE, 0)
	                            : whole;
}

void SafeSlots::StartDrill(int inSlot)
{
	const Slot& slot = Filled(inSlot);
	Enforce(!slot.IsDrilled && (m_Drilling == NONE || m_Drilling == inSlot));
	// A repeated request must not restart the drill.
	if (m_Drilling == NONE)
	{
		m_Drilling = inSlot;
		m_DrillStart = m_Context.Now;
	}
}

void SafeSlots::FinishDrill()
{
	if (m_Drilling != NONE)
	{
		m_Slots[static_cast<std::size_t>(m_Drilling)].IsDrilled = true;
		m_Drilling = NONE;
		m_DrillStart = NONE;
	}
}

SafeSlots::Slot SafeSlots::Empty(int inSlot)
{
	const Slot safe = std::exchange(Filled(inSlot), Slot());
	if (IsDrilling(inSlot))
	{
		m_Drilling = NONE;
		m_DrillStart = NONE;
	}
	return safe;
}

std::optional<int> SafeSlots::Give(int inSafeId, int inRank)
{
	const auto free =
	    std::find_if(m_Slots.begin(), m_Slots.end(), [](const Slot& inSlot) { return inSlot.SafeId == NONE; });
	if (free == m_Slots.end())
	{
		return std::nullopt;
	}
	*free = {inSafeId, inRank};
	return static_cast<int>(free - m_Slots.begin());
}

void SafeSlots::GiveInto(int inSlot, int inSafeId, int inRank)
{
	Enforce(inSlot >= 0 && inSlot < COUNT);
	Slot& slot = m_Slots[static_cast<std::size_t>(inSlot)];
	Enforce(slot.SafeId == NONE);
	slot = {inSafeId, inRank};
}

namespace
{

Document StartDrill(SafeSlots& inSlots, int inSlot)
{
	inSlots.StartDrill(inSlot);
	inSlots.Store();
	return {};
}

// Opens the safe for the gold that the remaining time costs.
Document OpenSlot(FunctionCall& inCall, SafeSlots& inSlots, int inSlot)
{
	Enforce(inCall.Player.Pay(0, Prices::OpenNow(inSlots.TimeLeft(inSlot))));
	const SafeSlots::Slot safe = inSlots.Empty(inSlot);
	inSlots.Store();
	return OpenSafe(inCall.Context, inCall.Player, safe.SafeId, safe.Rank);
}

Document StartDrill2(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	return StartDrill(slots, inCall.Params.Number("SlotID"));
}

Document FinishDrill(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	for (int slot = 0; slot < SafeSlots::COUNT; ++slot)
	{
		Enforce(!slots.IsDrilling(slot) || slots.TimeLeft(slot) == 0);
	}
	slots.FinishDrill();
	slots.Store();
	return {};
}

Document PurchaseSafeSlotTest(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	return OpenSlot(inCall, slots, inCall.Params.Number("SlotID"));
}

Document PurchaseSafeShop(FunctionCall& inCall)
{
	const int safe = inCall.Params.Number("SafeId");
	const ShopItem* item = inCall.Context.GameContent.FindSafeInStore("NormalSafes", safe);
	Enforce(item != nullptr);
	const auto rank = static_cast<int>(inCall.Player.Number("RankID"));
	Enforce(inCall.Player.Pay(0, Prices::ShopSafe(item->Start, item->Extra, rank)));
	return OpenSafe(inCall.Context, inCall.Player, safe, rank);
}

Document GetFreeChest2(FunctionCall& inCall)
{
	const Milliseconds period = inCall.Context.GameContent.Safe(SafeRules::FREE_SAFE).DrillTime;
	const Milliseconds timer = inCall.Player.Number("FreeSafeTime", inCall.Context.Now);
	const Milliseconds now = inCall.Context.Now + SafeSlots::TOLERANCE;
	Enforce(SafeRules::FreeSafesReady(timer, now, period) > 0);
	inCall.Player.SetNumber("FreeSafeTime", SafeRules::TimerAfterFreeSafe(timer, now, period));
	return OpenSafe(inCall.Context, inCall.Player, SafeRules::FREE_SAFE,
	                static_cast<int>(inCall.Player.Number("RankID")));
}

Document StartSafeDrilling(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	return StartDrill(slots, inCall.Params.Number("Index"));
}

Document OpenDrilledSafe(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	const int slot = inCall.Params.Number("Index");
	Enforce(slots.TimeLeft(slot) == 0);
	return OpenSlot(inCall, slots, slot);
}

Document OpenSafeForGold(FunctionCall& inCall)
{
	constexpr int TOO_DEAR = -1;
	constexpr int REFUSED = 0;
	constexpr int OPENED = 1;
	SafeSlots slots(inCall.Context, inCall.Player);
	const int slot = inCall.Params.Number("Index");
	try
	{
		if (Prices::OpenNow(slots.TimeLeft(slot)) > inCall.Player.Gold())
		{
			return TOO_DEAR;
		}
		OpenSlot(inCall, slots, slot);
		return OPENED;
	}
	catch (const RuleViolation&)
	{
		return REFUSED;
	}
}

Document SlotTimes(FunctionCall& inCall, SafeSlots& inSlots, int inSlot)
{
	return {{"RemainingTime", inSlots.TimeLeft(inSlot) / SECOND},
	        {"TimeToDrill", inCall.Context.GameContent.Safe(inSlots.Filled(inSlot).SafeId).DrillTime / SECOND}};
}

Document GetRemainingTimeForSafe(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	return SlotTimes(inCall, slots, inCall.Params.Number("Index"));
}

// Returns the key of the localized name.
std::string SafeNameKey(int inSafeId)
{
	return "SafeName" + std::to_string(inSafeId);
}

Document GetSafeSlotInfo(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	const int slot = inCall.Params.Number("Index");
	Document info = {{"Name", SafeNameKey(slots.Filled(slot).SafeId)}};
	info.update(SlotTimes(inCall, slots, slot));
	info["GoldSkip"] = Prices::OpenNow(slots.TimeLeft(slot));
	return info;
}

int NumberInText(const FunctionCall& inCall, const char* inKey, int inMost)
{
	const std::string text = inCall.Params.Text(inKey);
	const bool isNumber = !text.empty() && text.size() <= 3 && std::all_of(text.begin(), text.end(), [](char inSign) {
		return inSign >= '0' && inSign <= '9';
	});
	if (!isNumber || std::stoi(text) > inMost)
	{
		throw ScriptError(std::string("there is no such ") + inKey);
	}
	return std::stoi(text);
}

Document GiveSafeToFirstAvailableSlot(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	const int safe = NumberInText(inCall, "SafeType", inCall.Context.GameContent.SafeCount() - 1);
	Enforce(
	    slots.Give(safe, NumberInText(inCall, "SafeLeague", inCall.Context.GameContent.RankCount() - 1)).has_value());
	slots.Store();
	return SafeNameKey(safe);
}

Document GiveSafeToPlayerSlot(FunctionCall& inCall)
{
	SafeSlots slots(inCall.Context, inCall.Player);
	const int safe = NumberInText(inCall, "SafeType", inCall.Context.GameContent.SafeCount() - 1);
	slots.GiveInto(inCall.Params.Number("Index"), safe,
	               NumberInText(inCall, "SafeLeague", inCall.Context.GameContent.RankCount() - 1));
	slots.Store();
	return SafeNameKey(safe);
}

constexpr Function SAFE_FUNCTIONS[] = {
    {"StartDrill2", FunctionCaller::Player, StartDrill2},
    {"FinishDrill", FunctionCaller::Player, FinishDrill},
    {"PurchaseSafeSlotTest", FunctionCaller::Player, PurchaseSafeSlotTest},
    {"PurchaseSafeShop", FunctionCaller::Player, PurchaseSafeShop},
    {"GetFreeChest2", FunctionCaller::Player, GetFreeChest2},
    {"StartSafeDrilling", FunctionCaller::Player, StartSafeDrilling},
    {"OpenDrilledSafe", FunctionCaller::Player, OpenDrilledSafe},
    {"OpenSafeForGold", FunctionCaller::Player, OpenSafeForGold},
    {"GetRemainingTimeForSafe", FunctionCaller::Player, GetRemainingTimeForSafe},
    {"GetSafeSlotInfo", FunctionCaller::Player, GetSafeSlotInfo},
    {"GiveSafeToFirstAvailableSlot", FunctionCaller::Server, GiveSafeToFirstAvailableSlot, "PlayFabId"},
    {"GiveSafeToPlayerSlot", FunctionCaller::Server, GiveSafeToPlayerSlot, "PlayFabId"},
};

} // namespace

std::span<const Function> SafeFunctions()
{
	return SAFE_FUNCTIONS;
}

} // namespace service
