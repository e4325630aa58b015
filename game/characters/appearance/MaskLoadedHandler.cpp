#include "game/characters/appearance/MaskLoadedHandler.h"

#include "engine/core/Fields.h"
#include "game/characters/appearance/MaskEquipAnimator.h"
#include "game/characters/models/IMaskLoader.h"
#include "game/core/scene/Extensions.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>

using engine::SceneObject;

namespace
{

const engine::Registration<MaskLoadedHandler> MASK_LOADED_HANDLER_REGISTRATION("MaskLoadedHandler");

constexpr float HIDDEN_TAIL = -0.04f;
constexpr float SHOWN_TAIL = -0.08f;
constexpr double WEAPON_DELAY = 0.5;
// Characters that appear later in a round already wear their masks.
constexpr int SECONDS_OF_MASKING = 2;

MaskEquipAnimator* FindAnimator(const SceneObject& inCharacter)
{
	return inCharacter.GetComponentInChildren<MaskEquipAnimator>(true);
}

bool HasActiveChild(const SceneObject* inParent)
{
	return inParent != nullptr && std::ranges::any_of(inParent->Children(), &SceneObject::IsActiveSelf);
}

void PositionTail(SceneObject* outTail, float inDepth)
{
	if (outTail != nullptr)
	{
		const engine::Vector3 place = outTail->LocalPosition();
		outTail->SetLocalPosition({place.X, place.Y, inDepth});
	}
}

} // namespace

void MaskLoadedHandler::HideTail(SceneObject* outTail)
{
	PositionTail(outTail, HIDDEN_TAIL);
}

void MaskLoadedHandler::ShowTail(SceneObject* outTail)
{
	PositionTail(outTail, SHOWN_TAIL);
}

SceneObject* MaskLoadedHandler::FindTail(SceneObject& inCharacter)
{
	// The exact name: the character itself is named after its player, who may be called "Foxtail".
	return Extensions::GetSceneObjectInChildren(inCharacter, "Tail", false, true);
}

void MaskLoadedHandler::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ShouldAnimate", &MaskLoadedHandler::m_ShouldAnimate);
}

void MaskLoadedHandler::HandleStarted()
{
	m_MaskLoader = GetComponent<IMaskLoader>();
	if (m_MaskLoader)
	{
		m_MaskLoader->OnMaskLoaded.Add(this, &MaskLoadedHandler::HandleMaskLoaded);
		m_MaskLoader->OnWeaponLoaded.Add(this, &MaskLoadedHandler::HandleWeaponLoaded);
	}
}

void MaskLoadedHandler::HandleMaskLoaded(SceneObject& inMask)
{
	m_MaskGO = inMask;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode != nullptr && mode->IsRound())
	{
		m_ShouldAnimate = mode->SecondsOfGame() - mode->SecondsLeft() < SECONDS_OF_MASKING;
	}
	m_MaskEquipAnimator = m_ShouldAnimate ? FindAnimator(Holder()) : nullptr;
	if (!m_MaskEquipAnimator)
	{
		HandleMaskEquipped();
		return;
	}
	inMask.SetActive(false);
	m_MaskEquipAnimator->OnCharacterMaskEquipped.Add(this, &MaskLoadedHandler::HandleMaskEquipped);
	m_MaskEquipAnimator->PlayEquippingAnim();
}

void MaskLoadedHandler::HandleWeaponLoaded(SceneObject& inWeapon, WeaponDefs::WeaponID inWeaponID)
{
	if (WeaponDefs::GetWeaponSlot(inWeaponID) == WeaponDefs::WeaponSlot::Big)
	{
		m_WeaponGO = inWeapon;
		inWeapon.SetActive(false);
		auto* animator = FindAnimator(Holder());
		// For players who join late, the character may already hold another weapon.
		if (animator != nullptr && !HasActiveChild(inWeapon.Parent()))
		{
			animator->SetUnarmed(true);
		}
		m_MaskLoader->OnWeaponLoaded.Remove(this, &MaskLoadedHandler::HandleWeaponLoaded);
	}
}

void MaskLoadedHandler::HandleMaskEquipped()
{
	if (m_MaskGO)
	{
		m_MaskGO->SetActive(true);
	}
	HideTail(FindTail(Holder()));
	StartTask(ShowWeapon());
}

engine::Task MaskLoadedHandler::ShowWeapon()
{
	co_await engine::Seconds(WEAPON_DELAY);
	while (!m_WeaponGO)
	{
		co_await engine::NextFrame();
	}
	m_MaskLoader->TakeMainWeapon();
	auto* animator = FindAnimator(Holder());
	// The player may have drawn another weapon meanwhile.
	if (animator == nullptr || animator->IsUnarmed())
	{
		m_WeaponGO->SetActive(true);
	}
	if (animator != nullptr)
	{
		animator->SetUnarmed(false);
	}
}
