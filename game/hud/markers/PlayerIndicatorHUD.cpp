#include "game/hud/markers/PlayerIndicatorHUD.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/defs/match/ColorDefs.h"
#include "game/hud/markers/HealthCellHUD.h"
#include "game/hud/markers/MarkerLayout.h"
#include "game/player/camera/CameraAnimator.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <cmath>
#include <limits>

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<PlayerIndicatorHUD> PLAYER_INDICATOR_HUD_REGISTRATION("PlayerIndicatorHUD");

constexpr int STARTING_CELL_COUNT = 13;
constexpr engine::Color FRIEND_COLOR{0.0f, 1.0f, 0.0f, 1.0f};
constexpr engine::Color SHIELD_COLOR{1.0f, 1.0f, 1.0f, 1.0f};
constexpr float SCALE_PER_METRE = 0.1f;
// Distances from the nameplate of a standing character to the head, the chest, the feet and an arm.
constexpr Vector3 TO_HEAD{0.0f, 0.4f, 0.0f};
constexpr Vector3 TO_CHEST{0.0f, 0.8f, 0.0f};
constexpr Vector3 TO_FEET{0.0f, 2.1f, 0.0f};
constexpr float TO_ARM = 0.25f;
// Fractions of the screen height: below the state of the safes, and for the dead below the notice of their death.
constexpr float HIGHEST = 0.76f;
constexpr float HIGHEST_FOR_DEAD = 0.7f;
constexpr float TURRET_FONT_SCALE = 0.65f; // for turrets: fraction of a character's font size
constexpr float MIN_SCALE = 0.3f;          // keeps nameplates of very near characters legible

} // namespace

void PlayerIndicatorHUD::Describe(engine::TypeDescription& outType)
{
	IndicatorHUDBase::Describe(outType);
	outType.Field("m_Root", &PlayerIndicatorHUD::m_Root);
	outType.Field("m_NameText", &PlayerIndicatorHUD::m_NameText);
	outType.Field("m_CellsHolder", &PlayerIndicatorHUD::m_CellsHolder);
	outType.Field("m_HealthCellPrefab", &PlayerIndicatorHUD::m_HealthCellPrefab);
}

void PlayerIndicatorHUD::HandleCreated()
{
	IndicatorHUDBase::HandleCreated();
	m_InitialScale = Holder().LocalScale();
	m_Canvas = GetComponent<engine::Canvas>();
	m_FontSize = m_NameText->FontSize();
	m_HealthCellPool =
	    SceneObjectPool<HealthCellHUD>::CreatePool(STARTING_CELL_COUNT, {m_HealthCellPrefab}, m_CellsHolder.Get());
	for (engine::SceneObject* cell : m_CellsHolder->Children())
	{
		cell->SetActive(false);
	}
	Activate();
}

void PlayerIndicatorHUD::HandleDestroyed()
{
	m_HealthCellPool->DestroyPool();
}

// --- Target ---

void PlayerIndicatorHUD::SetTarget(engine::SceneObject& inTarget, const std::string& inName,
                                   MultiplayerDefs::Side inSide, ObjectStatus& inStatus, const Vector3& inOffset)
{
	SetTrackedTransform(&inTarget);
	m_NameText->SetText(inName);
	m_NameText->SetFontSize(dynamic_cast<const HumanStatus*>(&inStatus) != nullptr ? m_FontSize
	                                                                               : m_FontSize * TURRET_FONT_SCALE);
	m_Side = inSide;
	m_Root->SetActive(false);
	m_ObjectStatus = inStatus;
	m_StatusSubscriptions.Add(inStatus.OnDamageReceived, this, &PlayerIndicatorHUD::OnDamageReceived);
	m_StatusSubscriptions.Add(inStatus.OnDestruction, this, &PlayerIndicatorHUD::OnDestruction);
	m_StatusSubscriptions.Add(inStatus.OnReset, this, &PlayerIndicatorHUD::OnReset);
	SetOffset(inOffset);
}

const std::string& PlayerIndicatorHUD::Name() const
{
	return m_NameText->Text();
}

void PlayerIndicatorHUD::CleanUp()
{
	m_StatusSubscriptions.End();
	m_ObjectStatus = nullptr;
	m_IsInitialized = false;
}

void PlayerIndicatorHUD::HandleEnabled()
{
	StartTask(SetUpFieldOfView());
	StartTask(Initialize());
}

engine::Task PlayerIndicatorHUD::SetUpFieldOfView()
{
	// The camera is moved into the first-person rig once that has been loaded, usually after the first nameplates.
	const CameraAnimator* animator = nullptr;
	while (animator == nullptr)
	{
		const engine::Camera* camera = CameraProfileManagerBase::PlayerCamera();
		animator = camera != nullptr ? camera->GetComponentInParents<CameraAnimator>() : nullptr;
		if (animator == nullptr)
		{
			co_await engine::NextFrame();
		}
	}
	m_PlayerCameraFieldOfView = animator->FieldOfViewScene().m_CameraFOVNormal;
}

engine::Task PlayerIndicatorHUD::Initialize()
{
	while (PlayerGameData::CurrentClient() == nullptr || !m_ObjectStatus)
	{
		co_await engine::NextFrame();
	}
	co_await engine::NextFrame();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr || !m_ObjectStatus)
	{
		co_return;
	}
	m_Color = m_Side == player->MultiplayerSide() ? FRIEND_COLOR : ColorDefs::HeisterRed;
	m_NameText->SetColor(IsFriend() ? FRIEND_COLOR : ColorDefs::HeisterRedLight); // on a dark plate
	// The character may already be wounded or dead when the nameplate first appears.
	UpdateCells();
	FillCells(m_ObjectStatus->ActualHP(), m_ObjectStatus->ActualSP());
	m_Root->SetActive(!m_ObjectStatus->IsDeath());
	m_IsInitialized = true;
}

// --- Health ---

int PlayerIndicatorHUD::CountCells(float inAmount)
{
	return std::max(0, static_cast<int>(std::ceil(inAmount / static_cast<float>(CellHealt))));
}

void PlayerIndicatorHUD::UpdateCells()
{
	ClearSliders(m_HealthCells);
	ClearSliders(m_ArmorCells);
	CreateCells(CountCells(m_ObjectStatus->MaximumHP()), m_Color, m_HealthCells);
	CreateCells(CountCells(m_ObjectStatus->MaximumSP()), SHIELD_COLOR, m_ArmorCells);
}

void PlayerIndicatorHUD::CreateCells(int inCount, const engine::Color& inColor, Cells& outCells)
{
	for (int i = 0; i < inCount; ++i)
	{
		HealthCellHUD* cell = m_HealthCellPool->Acquire();
		if (cell == nullptr)
		{
			return;
		}
		cell->SetColor(inColor);
		cell->Holder().SetLocalScale(Vector3::One());
		cell->Holder().SetSiblingIndex(static_cast<int>(m_CellsHolder->Children().size()) - 1);
		cell->Activate();
		outCells.push_back(cell);
	}
}

void PlayerIndicatorHUD::ClearSliders(Cells& outCells)
{
	for (HealthCellHUD* cell : outCells)
	{
		cell->Deactivate(true);
	}
	outCells.clear();
}

void PlayerIndicatorHUD::UpdateSliders(float inRemaining, float inMaximum, const Cells& inCells)
{
	if (inMaximum <= 0.0f)
	{
		return;
	}
	const float value = std::max(inRemaining, 0.0f) / inMaximum * static_cast<float>(inCells.size());
	for (std::size_t i = 0; i < inCells.size(); ++i)
	{
		inCells[i]->SetFill(std::clamp(value - static_cast<float>(i), 0.0f, 1.0f));
	}
}

void PlayerIndicatorHUD::OnDamageReceived(float, float inShield, float inHealth, DestructionDefs::DamageType,
                                          const HitInfo*, bool)
{
	if (!m_IsInitialized)
	{
		return;
	}
	if (static_cast<std::size_t>(CountCells(m_ObjectStatus->MaximumHP())) != m_HealthCells.size() ||
	    static_cast<std::size_t>(CountCells(m_ObjectStatus->MaximumSP())) != m_ArmorCells.size())
	{
		UpdateCells();
	}
	FillCells(inHealth, inShield);
}

void PlayerIndicatorHUD::FillCells(float inHealth, float inShield)
{
	UpdateSliders(inHealth, m_ObjectStatus->MaximumHP(), m_HealthCells);
	UpdateSliders(inShield, m_ObjectStatus->MaximumSP(), m_ArmorCells);
}

void PlayerIndicatorHUD::OnDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	m_Root->SetActive(false);
}

void PlayerIndicatorHUD::OnReset()
{
	if (m_IsInitialized)
	{
		m_Root->SetActive(true);
	}
}

// --- Position ---

bool PlayerIndicatorHUD::IsFriend() const
{
	return m_Color == FRIEND_COLOR;
}

bool PlayerIndicatorHUD::IsSeen(const Vector3& inPosition, const engine::Camera& inCamera) const
{
	if (!m_IsInitialized || !m_Root->IsActive() || WorldToScreen(inCamera, inPosition).Z <= 0.0f)
	{
		return false;
	}
	// Players wait high above the map until the server places them. Their names would be moved down into view.
	const Vector3 feet = WorldToScreen(inCamera, inPosition - TO_FEET);
	if (feet.Z > 0.0f && feet.Y > ScreenSize().Y)
	{
		return false;
	}
	const Vector3 chest = inPosition - TO_CHEST;
	const Vector3 aside = inCamera.Holder().Right() * TO_ARM;
	const Vector3 parts[] = {inPosition - TO_HEAD, chest, chest + aside, chest - aside};
	return !std::all_of(std::begin(parts), std::end(parts),
	                    [&](const Vector3& inPart) { return IsHidden(inPart, inCamera); });
}

Vector3 PlayerIndicatorHUD::StackNameplate(const Vector3& inPosition, const engine::Camera& inCamera) const
{
	const Vector3 point = WorldToScreen(inCamera, inPosition);
	const float pixelsPerMetre = std::max(WorldToScreen(inCamera, inPosition + Vector3::Up()).Y - point.Y, 1.0f);
	// Otherwise the HUD would cover the name of a near character.
	const bool isDead = PlayerGameData::IsCurrentClientDead();
	const float highest = (isDead ? HIGHEST_FOR_DEAD : HIGHEST) * ScreenSize().Y;
	const Vector2 alone{point.X, std::min(point.Y, highest)};
	// The living need to see the bodies rather than all names.
	const float limit = isDead ? highest : std::numeric_limits<float>::max();
	const Vector2 place = MarkerLayout::PlaceNameplate(*this, alone, limit, pixelsPerMetre, !IsFriend());
	return inPosition + Vector3::Up() * ((place.Y - point.Y) / pixelsPerMetre);
}

void PlayerIndicatorHUD::IconUpdate(const Vector3& inPosition, const engine::Camera& inCamera)
{
	// Hidden while the player's camera is off: any other camera would see it large and tilted, because it is part of
	// the world. Characters that overlap the camera are not rendered, so their names aren't either.
	const bool isDead = PlayerGameData::IsCurrentClientDead();
	const float room = isDead ? OutlineMesh::MIN_SPECTATOR_DISTANCE : OutlineMesh::MIN_VISIBLE_DISTANCE;
	const bool isInPlayer = (IsFriend() || isDead) &&
	                        OutlineMesh::IsNear(inCamera.Holder().Position(), TrackedTransform()->Position(), room);
	if (!inCamera.IsEnabled() || isInPlayer)
	{
		Holder().SetLocalScale(Vector3::Zero());
		return;
	}
	const engine::SceneObject& eye = inCamera.Holder();
	const float depth = Dot(eye.Forward(), inPosition - eye.Position());
	// Otherwise a door or shelf right behind the character could cut it off.
	const bool isSeen = IsSeen(inPosition, inCamera);
	m_Canvas->SetInFront(isSeen);
	const Vector3 place = isSeen ? StackNameplate(inPosition, inCamera) : inPosition;
	Holder().SetPose(place, engine::Quaternion::LookRotation(place - eye.Position()));
	const float zoom = inCamera.FieldOfView() / m_PlayerCameraFieldOfView;
	const auto scale = [&](float inInitial) { return std::max(depth * inInitial * SCALE_PER_METRE, MIN_SCALE) * zoom; };
	Holder().SetLocalScale({scale(m_InitialScale.X), scale(m_InitialScale.Y), scale(m_InitialScale.Z)});
}
