#include "game/match/heist/VaultDoor.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/characters/records/HumanGameData.h"
#include "game/match/heist/SetAllActive.h"
#include "game/match/modes/HumanGameModeData.h"
#include "game/presentation/lighting/LumoraEffects.h"

#include <algorithm>

using Lumora::LumoraEffects::LumoraEffectStrobe;

namespace
{

const engine::Registration<VaultDoor> VAULT_DOOR_REGISTRATION("VaultDoor");

using Objects = std::vector<engine::Ref<engine::SceneObject>>;

// The objects of the bags include the alarm light, which stays on until the last bag is gone.
void Hide(const Objects& inObjects)
{
	for (const engine::Ref<engine::SceneObject>& object : inObjects)
	{
		auto* alarm = object && object->IsActive() ? object->GetComponent<LumoraEffectStrobe>() : nullptr;
		if (alarm != nullptr)
		{
			alarm->PutOut();
		}
	}
	SetAllActive(inObjects, false);
}

} // namespace

void VaultDoor::BagContentHolder::Describe(engine::RecordDescription<BagContentHolder>& outRecord)
{
	outRecord.Field("m_BagContent", &BagContentHolder::m_BagContent);
}

void VaultDoor::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ObjectsToHide", &VaultDoor::m_ObjectsToHide);
	outType.Field("m_DrillIcon", &VaultDoor::m_DrillIcon);
	outType.Field("m_DoorMeshCollider", &VaultDoor::m_DoorMeshCollider);
	outType.Field("m_PistonsSound", &VaultDoor::m_PistonsSound);
	outType.Field("m_TimeToTakeBag", &VaultDoor::m_TimeToTakeBag);
	outType.Field("m_BagContentHolder", &VaultDoor::m_BagContentHolder);
}

void VaultDoor::HandleCreated()
{
	m_Animation = GetComponent<engine::ClipPlayer>();
}

void VaultDoor::SetState(SafeState inState)
{
	if (m_SafeState != inState)
	{
		m_SafeState = inState;
		OnSafeStateChanged(*this);
	}
}

void VaultDoor::SetClosed()
{
	if (m_Animation)
	{
		m_Animation->Stop();
		m_Animation->Sample(0.0f);
	}
	SetState(SafeState::Closed);
	if (m_DoorMeshCollider)
	{
		m_DoorMeshCollider->SetEnabled(true);
	}
	m_ContentCount = static_cast<int>(m_BagContentHolder.size());
	ShowBags();
}

void VaultDoor::SetOpen()
{
	MarkOpen();
	if (m_Animation && !m_Animation->States().empty())
	{
		m_Animation->Sample(m_Animation->States().front().Length());
	}
}

void VaultDoor::StartOpening()
{
	MarkOpen();
	if (m_PistonsSound)
	{
		m_PistonsSound->Play();
	}
	if (m_Animation)
	{
		m_Animation->Play();
	}
	OnVaultOpening(*this);
}

void VaultDoor::MarkOpen()
{
	SetState(SafeState::Open);
	ShowBags();
	if (m_DoorMeshCollider)
	{
		m_DoorMeshCollider->SetEnabled(false);
	}
}

void VaultDoor::SetVisibleObjects(bool inAreVisible)
{
	SetAllActive(m_ObjectsToHide, inAreVisible);
}

void VaultDoor::SetContentCount(int inCount)
{
	// If a carrier dies after their safe was closed and refilled, their bag would be one too many.
	const int count = std::clamp(inCount, 0, static_cast<int>(m_BagContentHolder.size()));
	if (count == m_ContentCount)
	{
		return;
	}
	m_ContentCount = count;
	ShowBags();
	OnSafeContentCountChanged(count);
}

void VaultDoor::ShowBags()
{
	// Updates all bags, because late joiners receive several taken ones at once.
	for (std::size_t i = 0; i < m_BagContentHolder.size(); ++i)
	{
		const bool isShown = m_SafeState != SafeState::Closed && i < static_cast<std::size_t>(m_ContentCount);
		const Objects& content = m_BagContentHolder[i].m_BagContent;
		isShown ? SetAllActive(content, true) : Hide(content);
	}
}

// --- Trigger messages and interaction ---

void VaultDoor::OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject*)
{
	OnRangeChange(inMessage == TriggerDefs::Message::TriggerEnter);
}

bool VaultDoor::GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const
{
	return inIsInRange && m_ContentCount > 0 && m_SafeState != SafeState::Closed && !inHuman.IsCarryingBag() &&
	       !HumanUtilities::CheckIfCop(&inHuman);
}

void VaultDoor::OnTargetUsed(HumanGameData& outHuman)
{
	outHuman.SetIsCarryingBag(true);
	if (HumanGameModeData* data = outHuman.GetComponent<HumanGameModeData>())
	{
		data->SetBagSafe(*this);
	}
	RemoveOneContent();
}
