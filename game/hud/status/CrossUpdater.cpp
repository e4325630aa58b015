#include "game/hud/status/CrossUpdater.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/input/actions/InputManager.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <cmath>

using InputSystem::InputManager;
using WeaponDefs::WeaponClass;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<CrossUpdater> CROSS_UPDATER_REGISTRATION("CrossUpdater");

constexpr float DESIGN_HEIGHT = 1080.0f; // screen height for which the crosshair is designed, in pixels

void SetActive(engine::SceneObject& outObject, bool inIsActive)
{
	if (outObject.IsActiveSelf() != inIsActive)
	{
		outObject.SetActive(inIsActive);
	}
}

} // namespace

void CrossUpdater::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TransformLeft", &CrossUpdater::m_TransformLeft);
	outType.Field("m_TransformRight", &CrossUpdater::m_TransformRight);
	outType.Field("m_TransformUp", &CrossUpdater::m_TransformUp);
	outType.Field("m_TransformDown", &CrossUpdater::m_TransformDown);
	outType.Field("m_CrossTransform", &CrossUpdater::m_CrossTransform);
	outType.Field("m_TransformCircleLeft", &CrossUpdater::m_TransformCircleLeft);
	outType.Field("m_TransformCircleRight", &CrossUpdater::m_TransformCircleRight);
	outType.Field("m_TransformCircleUp", &CrossUpdater::m_TransformCircleUp);
	outType.Field("m_TransformCircleDown", &CrossUpdater::m_TransformCircleDown);
	outType.Field("m_CrossCircleTransform", &CrossUpdater::m_CrossCircleTransform);
}

void CrossUpdater::HandleCreated()
{
	m_Cross = m_CrossTransform->Holder();
	m_Circle = m_CrossCircleTransform->Holder();
	for (const engine::SceneObject* part : {m_Cross.Get(), m_Circle.Get()})
	{
		for (engine::Image* image : part->GetComponentsInChildren<engine::Image>(true))
		{
			m_CrossImages.emplace_back(image);
		}
	}
	if (InputManager* input = InputManager::Instance())
	{
		input->RegisterForShootingEnabledEvents({this, &CrossUpdater::ShootingLockedOnValueChanged});
	}
}

void CrossUpdater::HandleUpdate()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const AimPointUpdater* aim = player != nullptr ? player->AimPointUpdater() : nullptr;
	const WeaponSelector* selector = player != nullptr ? player->WeaponSelector() : nullptr;
	const WeaponController* weapon = selector != nullptr ? selector->GetCurrentWeaponController() : nullptr;
	if (aim != nullptr && weapon != nullptr)
	{
		ComputeCrossSize(weapon->m_WeaponID, weapon->GetActualImprecision(), weapon->IsAiming());
		UpdateCrossColor(*aim);
	}
}

void CrossUpdater::ComputeCrossSize(WeaponID inWeapon, float inImprecision, bool inIsAiming)
{
	const engine::Camera* camera = CameraProfileManagerBase::PlayerCamera();
	if (camera == nullptr)
	{
		return;
	}
	const engine::Vector3 edge{0.0f, std::tan(inImprecision * engine::DEGREES_TO_RADIANS), 1.0f};
	const int height =
	    camera->TargetTexture() != nullptr ? camera->TargetTexture()->Height() : engine::Screen::Height();
	m_Radius = camera->WorldToScreen(camera->Holder().TransformPoint(edge)).Y - 0.5f * static_cast<float>(height);
	UpdateCrossDistance(inWeapon, inIsAiming);
}

void CrossUpdater::UpdateCrossDistance(WeaponID inWeapon, bool inIsAiming)
{
	UpdateHudIcons(inWeapon, inIsAiming);
	if (m_Cross->IsActive())
	{
		PlaceParts({m_TransformLeft, m_TransformRight, m_TransformUp, m_TransformDown});
	}
	if (m_Circle->IsActive())
	{
		PlaceParts({m_TransformCircleLeft, m_TransformCircleRight, m_TransformCircleUp, m_TransformCircleDown});
	}
}

// Uses whole pixels and scales, because otherwise the dark edges blend into bright walls. The centre of a screen with
// an odd size lies between two pixels.
void CrossUpdater::PlaceParts(const Parts& inParts) const
{
	const auto half = [](int inPixels) { return inPixels % 2 == 0 ? 0.0f : 0.5f; };
	engine::UiRect::Get(Holder()).SetAnchoredPosition({half(engine::Screen::Width()), half(engine::Screen::Height())});
	const float scale = std::max(std::round(static_cast<float>(engine::Screen::Height()) / DESIGN_HEIGHT), 1.0f);
	Holder().SetLocalScale({scale, scale, 1.0f});
	const float radius = std::round(m_Radius) / scale;
	inParts[0]->SetLocalPosition({-radius, 0.0f, 0.0f});
	inParts[1]->SetLocalPosition({radius, 0.0f, 0.0f});
	inParts[2]->SetLocalPosition({0.0f, radius, 0.0f});
	inParts[3]->SetLocalPosition({0.0f, -radius, 0.0f});
}

void CrossUpdater::UpdateHudIconsDefault(WeaponID inWeapon, bool inIsAiming)
{
	const WeaponClass weaponClass = WeaponDefs::GetWeaponClass(inWeapon);
	const bool isVisible = m_Enabled && !s_IsHidden && m_Radius > 0.0f && inWeapon != WeaponID::Mask &&
	                       inWeapon != WeaponID::Hands && weaponClass != WeaponClass::Explosive && !inIsAiming;
	const bool isCircle = weaponClass == WeaponClass::Shotgun ||
	                      WeaponDefs::GetWeaponTypeCategory(inWeapon) == WeaponDefs::WeaponTypeCategory::Shotgun;
	SetActive(*m_Cross, isVisible && !isCircle);
	SetActive(*m_Circle, isVisible && isCircle);
}

void CrossUpdater::UpdateCrossColor(const AimPointUpdater& inAim)
{
	const BasicBrain* brain = inAim.EnemyInCrosshair();
	if (!inAim.IsAimingAtEnemy() || brain == nullptr)
	{
		UpdateColor(GlobalStrings::CrosshairDefault);
		return;
	}
	using MultiplayerDefs::Side;
	const Side enemies = MultiplayerDefs::GetOppositeSide(PlayerGameData::CurrentClient()->MultiplayerSide());
	const bool isEnemy = enemies == brain->Side || (enemies != Side::NoSide && enemies == inAim.SpecialTargetSide());
	UpdateColor(isEnemy ? GlobalStrings::CrosshairEnemy : GlobalStrings::CrosshairFriend);
}

void CrossUpdater::UpdateColor(const engine::Color& inColor)
{
	if (inColor == m_Color)
	{
		return;
	}
	for (const engine::Ref<engine::Image>& image : m_CrossImages)
	{
		if (image)
		{
			image->SetColor(inColor);
		}
	}
	m_Color = inColor;
}
