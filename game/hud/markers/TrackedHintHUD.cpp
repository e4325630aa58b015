#include "game/hud/markers/TrackedHintHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Unicode.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/markers/MarkerLayout.h"
#include "game/hud/markers/TutorialPopUpHUD.h"
#include "game/hud/round/DrillStatusHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<TrackedHintHUD> TRACKED_HINT_HUD_REGISTRATION("TrackedHintHUD");

struct DrillHint
{
	const char* Key; // nullptr keeps the current text
	engine::Color Color;
};

struct DrillHints
{
	DrillHint Police;
	DrillHint Heisters;
};

// Margin at its left and right, as a fraction of the screen width.
constexpr float HINT_SIDE = 0.01f;
// Range of its position, as fractions of the screen height. The text is a tenth above the position: at the lowest just
// above the ammo display, and not in front of a nearby drill's own display.
constexpr float HINT_BOTTOM = 0.05f;
constexpr float HINT_TOP = 0.65f;

constexpr engine::Color GREEN{0.0f, 1.0f, 0.0f, 1.0f};

// Indexed by Drill::DrillState.
constexpr DrillHints HINTS[] = {
    {{nullptr, ColorDefs::HUDYellow}, {nullptr, ColorDefs::HUDYellow}}, // Initialize
    {{"HUD_HINT_COP_WAITING", ColorDefs::HUDYellow}, {"HUD_HINT_HEISTER_WAITING", ColorDefs::HUDYellow}},
    {{"HUD_HINT_COP_DRILLING", ColorDefs::HeisterRedLight}, {"HUD_HINT_HEISTER_DRILLING", ColorDefs::HUDYellow}},
    {{"HUD_HINT_COP_FINISHED_1", ColorDefs::HeisterRedLight}, {"HUD_HINT_HEISTER_FINISHED", GREEN}},
    {{"HUD_HINT_COP_JAMMED", ColorDefs::HUDYellow}, {"HUD_HINT_HEISTER_JAMMED", ColorDefs::HeisterRedLight}},
    {{nullptr, ColorDefs::HUDYellow}, {nullptr, ColorDefs::HUDYellow}}, // Disabled
    {{"HUD_HINT_COP_DRILLING", ColorDefs::HeisterRedLight}, {"HUD_HINT_HEISTER_JAMMING", ColorDefs::HeisterRedLight}},
    {{"HUD_HINT_COP_PLACING", ColorDefs::HeisterRedLight}, {"HUD_HINT_HEISTER_PLACING", ColorDefs::HUDYellow}},
};

constexpr DrillHint OPPONENT_FIRST = {"HUD_HINT_OPPONENT_FIRST", ColorDefs::HeisterRedLight};
// Players in front of an open safe may pick up a bag before they notice.
constexpr DrillHint HAS_BAG = {"HUD_HINT_HEISTER_BAG", ColorDefs::HeisterRedLight};

// Returns the hint that is more important than the drill's state, or nullptr if there is none.
const DrillHint* UrgentHint(const Drill* inDrill)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const bool isOpen = inDrill != nullptr && inDrill->State() == Drill::DrillState::Finished;
	if (TutorialPopUpHUD::IsOpponentFirst() || (isOpen && GameDefs::GameMode::IsTutorial()))
	{
		return &OPPONENT_FIRST; // the tutorial continues when the opponent is stopped
	}
	return isOpen && player != nullptr && player->IsCarryingBag() ? &HAS_BAG : nullptr;
}

} // namespace

void TrackedHintHUD::Describe(engine::TypeDescription& outType)
{
	IndicatorHUDBase::Describe(outType);
	outType.Field("m_Root", &TrackedHintHUD::m_Root);
	outType.Field("m_HintText", &TrackedHintHUD::m_HintText);
}

void TrackedHintHUD::SetTarget(Drill* inDrill)
{
	m_DrillSubscription.End();
	SetTrackedTransform(inDrill != nullptr ? &inDrill->Holder() : nullptr);
	m_Drill = inDrill;
	if (inDrill == nullptr)
	{
		return;
	}
	m_DrillSubscription.Add(inDrill->OnDrillStateChanged, this, &TrackedHintHUD::HandleDrillStateChanged);
	if (Holder().IsActive())
	{
		StartTask(SetHintLater());
	}
	else
	{
		SetHint();
	}
}

void TrackedHintHUD::SetTarget(Drill* inDrill, const Vector3& inOffset)
{
	SetTarget(inDrill);
	SetOffset(inOffset);
}

engine::Task TrackedHintHUD::SetHintLater()
{
	while (PlayerGameData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
	SetHint();
}

void TrackedHintHUD::SetHint()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr || !m_Drill)
	{
		return;
	}
	const bool isPolice = player->MultiplayerSide() == MultiplayerDefs::Side::SideBlue;
	const DrillHints& hints = HINTS[static_cast<std::size_t>(m_Drill->State())];
	const DrillHint* urgent = UrgentHint(m_Drill.Get());
	const DrillHint& hint = urgent != nullptr ? *urgent : isPolice ? hints.Police : hints.Heisters;
	if (hint.Key != nullptr)
	{
		const bool isLost = isPolice && m_Drill->State() == Drill::DrillState::Finished;
		const auto text = TextLocalization::TextBase::GetRaw(isLost ? FinishedMessage() : hint.Key);
		if (text && !text->empty())
		{
			m_HintText->SetText(engine::ToUpper(*text));
		}
	}
	m_HintText->SetColor(hint.Color);
}

std::string TrackedHintHUD::FinishedMessage()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const bool isAnotherDrilling =
	    mode != nullptr &&
	    std::any_of(mode->ChosenDrills().begin(), mode->ChosenDrills().end(), [](const engine::Ref<Drill>& inDrill) {
		    return inDrill && inDrill->State() == Drill::DrillState::Drilling;
	    });
	return isAnotherDrilling ? "HUD_HINT_COP_FINISHED_2" : "HUD_HINT_COP_FINISHED_1";
}

void TrackedHintHUD::IconUpdate(const Vector3& inPosition, const engine::Camera& inCamera)
{
	const Vector3 point = WorldToScreen(inCamera, inPosition);
	if (const bool isUrgent = UrgentHint(m_Drill.Get()) != nullptr; isUrgent != m_IsUrgent)
	{
		m_IsUrgent = isUrgent;
		SetHint();
	}
	// While the player works on the drill, the progress is shown in the same place.
	GameManager* manager = GameManager::Instance();
	const bool isWorking = manager != nullptr && manager->TargetObject().State() == TargetState::Started;
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const bool isAlive = player != nullptr && player->HumanState() != nullptr && !player->HumanState()->IsDeath();
	const bool isUseful = m_Drill && m_Drill->IsInRange() && !DrillStatusHUD::IsTooLateFor(m_Drill->State());
	const bool isVisible = isUseful && isAlive && !isWorking && point.Z > 0.0f;
	m_Root->SetActive(isVisible);
	if (isVisible)
	{
		// Above the ammo display, beside the touch buttons, and never cut off.
		const Vector2 size = ScreenSize();
		engine::Layout::Rebuild(*m_Root); // the text may just have changed
		const float side = 0.5f * PlaceOnScreen(*m_Root).Width + size.X * HINT_SIDE;
		const Vector2 place{std::clamp(point.X, side, std::max(side, size.X - side - TouchControlsWidth())),
		                    std::clamp(point.Y, size.Y * HINT_BOTTOM, size.Y * HINT_TOP)};
		MoveToScreen(place);
		MoveToScreen(place + MarkerLayout::FindFreeOffset(*m_Root));
	}
}
