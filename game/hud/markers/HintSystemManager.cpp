#include "game/hud/markers/HintSystemManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/core/text/TextBase.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <sstream>

using engine::UiManager;

namespace HintSystem
{

namespace
{

using HintType = HintSystemManager::HintType;

const engine::Registration<HintSystemManager> HINT_SYSTEM_MANAGER_REGISTRATION("HintSystemManager");

constexpr const char* COMMON_PANEL = "Hint_menu_panel_common";
constexpr const char* PERSONAL_PANEL = "Hint_menu_panel_personal";
constexpr const char* HEISTERS_PANEL = "hint_menu_panel_heisters";
constexpr const char* ENFORCERS_PANEL = "hint_menu_panel_enforcers";

constexpr int MaxIndexBasic = 15;
constexpr double HINT_SECONDS = 10.0;
constexpr double SECONDS_BETWEEN_HINTS = 0.5;

struct HintTypeInfo
{
	const char* Name;
	const char* Caption;
};
// Indexed by HintType.
constexpr HintTypeInfo HINT_TYPES[] = {{"COMMON", ""},
                                       {"HEISTER", "<color=#ff2e43>AS HEISTER</color>"},
                                       {"ENFORCER", "<color=#467edb>AS ENFORCER</color>"}};

// Accepts the name or the number of the type.
std::optional<HintType> ParseHintType(const std::string& inText)
{
	for (std::size_t i = 0; i < std::size(HINT_TYPES); ++i)
	{
		if (engine::ToUpper(inText) == HINT_TYPES[i].Name || inText == std::to_string(i))
		{
			return static_cast<HintType>(i);
		}
	}
	return {};
}

std::vector<std::string> Split(std::string_view inText, char inSeparator)
{
	std::vector<std::string> parts(1);
	for (const char letter : inText)
	{
		letter == inSeparator ? static_cast<void>(parts.emplace_back()) : parts.back().push_back(letter);
	}
	return parts;
}

} // namespace

void HintSystemManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HintList", &HintSystemManager::m_HintList);
	outType.Field("m_CommonText", &HintSystemManager::m_CommonText);
	outType.Field("m_Caption", &HintSystemManager::m_Caption);
	outType.Field("m_Texts", &HintSystemManager::m_Texts);
	outType.Field("m_Images", &HintSystemManager::m_Images);
}

// --- List of hints ---

void HintSystemManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	std::istringstream lines(m_HintList != nullptr ? m_HintList->Text : std::string());
	std::string line;
	while (std::getline(lines, line))
	{
		if (!line.empty() && line.back() == '\r')
		{
			line.pop_back();
		}
		if (!AddHint(line))
		{
			return;
		}
	}
}

bool HintSystemManager::AddHint(const std::string& inLine)
{
	const std::vector<std::string> fields = Split(inLine, '|');
	if (fields.size() != 2)
	{
		return true;
	}
	const std::optional<HintType> type = ParseHintType(fields[0]);
	if (!type)
	{
		engine::Log::Error("Unknown type in the hint list: " + fields[0]);
		return false;
	}
	m_CommonHints.push_back(inLine);
	if (*type != HintType::Common)
	{
		AddHintPerson(*type, fields[1]);
	}
	return true;
}

void HintSystemManager::AddHintPerson(HintType inType, std::string_view inText)
{
	const std::vector<std::string> fields = Split(inText, '#');
	if (fields.size() != 2 * PARTS)
	{
		return;
	}
	HintHolder hint{inType, HINT_TYPES[static_cast<std::size_t>(inType)].Caption, {}, {}};
	for (std::size_t i = 0; i < PARTS; ++i)
	{
		hint.m_Sprites[i] = fields[2 * i];
		hint.m_Strings[i] = fields[2 * i + 1];
	}
	m_PersonalHints.push_back(std::move(hint));
}

// --- Start and stop ---

void HintSystemManager::StartShowingHints()
{
	m_LastIndex = -1;
	StartTask(HandleCommonHints(++m_TaskID));
}

void HintSystemManager::StartShowingPersonalHints()
{
	m_LastIndex = -1;
	StartTask(HandlePersonalHints(++m_TaskID));
}

void HintSystemManager::StopShowingHints()
{
	++m_TaskID;
	for (const char* panel : {COMMON_PANEL, PERSONAL_PANEL, HEISTERS_PANEL, ENFORCERS_PANEL})
	{
		UiManager::Hide(panel);
	}
}

void HintSystemManager::SwitchHintItems(HintType inType)
{
	if (inType != HintType::Common)
	{
		UiManager::Show(inType == HintType::Heister ? HEISTERS_PANEL : ENFORCERS_PANEL);
		UiManager::Hide(inType == HintType::Heister ? ENFORCERS_PANEL : HEISTERS_PANEL);
	}
}

// --- Common hints ---

int HintSystemManager::Index(std::vector<int>& ioUsed, int inCount)
{
	int index = engine::Random::Range(0, inCount);
	while (std::find(ioUsed.begin(), ioUsed.end(), index) != ioUsed.end())
	{
		index = engine::Random::Range(0, inCount);
	}
	if (static_cast<int>(ioUsed.size()) + 1 >= inCount)
	{
		ioUsed.clear();
	}
	ioUsed.push_back(index);
	return index;
}

engine::Task HintSystemManager::HandleCommonHints(int inTaskID)
{
	HintType side = HintType::Enforcer;
	std::vector<int> used;
	while (inTaskID == m_TaskID)
	{
		const std::string key = "HINTS_Basic_" + std::to_string(Index(used, MaxIndexBasic));
		m_CommonText->SetText(engine::ToUpper(TextLocalization::TextBase::Get(key)));
		SwitchHintItems(side);
		UiManager::Show(COMMON_PANEL);
		co_await engine::Seconds(HINT_SECONDS);
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		UiManager::Hide(COMMON_PANEL);
		co_await engine::Seconds(SECONDS_BETWEEN_HINTS);
		side = side == HintType::Enforcer ? HintType::Heister : HintType::Enforcer;
	}
}

// --- Hints for one side ---

const HintSystemManager::HintHolder& HintSystemManager::GetHint()
{
	const int count = static_cast<int>(m_PersonalHints.size());
	int position = 0;
	if (m_LastIndex < 0)
	{
		position = 2 * engine::Random::Range(0, std::max(count / 2, 1));
		m_LastIndex = position;
	}
	else
	{
		position = (m_LastIndex + 1) % count;
		m_LastIndex = -1;
	}
	return m_PersonalHints[static_cast<std::size_t>(position)];
}

engine::Task HintSystemManager::HandlePersonalHints(int inTaskID)
{
	while (inTaskID == m_TaskID && !m_PersonalHints.empty())
	{
		const HintHolder& hint = GetHint();
		SwitchHintItems(hint.m_HintType);
		ShowPersonalHint(hint);
		UiManager::Show(PERSONAL_PANEL);
		co_await engine::Seconds(HINT_SECONDS);
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		UiManager::Hide(PERSONAL_PANEL);
		co_await engine::Seconds(SECONDS_BETWEEN_HINTS);
	}
}

void HintSystemManager::ShowPersonalHint(const HintHolder& inHint)
{
	m_Caption->SetText(inHint.m_Caption);
	for (std::size_t i = 0; i < PARTS; ++i)
	{
		m_Texts[i]->SetText(inHint.m_Strings[i]);
		const auto sprite = engine::Resources::Load<engine::Sprite>("Gui/Hints/" + inHint.m_Sprites[i]);
		m_Images[i]->SetSprite(sprite);
		if (sprite != nullptr)
		{
			m_Images[i]->SetNativeSize();
		}
	}
}

} // namespace HintSystem
