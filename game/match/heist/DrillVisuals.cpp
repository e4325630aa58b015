#include "game/match/heist/DrillVisuals.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/assets/bundles/AssetBundlesSceneDataManager.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/match/heist/SetAllActive.h"
#include "game/match/heist/VaultDoor.h"

using DrillState = Drill::DrillState;

void DrillVisuals::HandleDrillCreated()
{
	m_Animation = m_Drill.GetComponent<engine::ClipPlayer>();
	m_LocalPosition = m_Drill.m_DrillBody ? m_Drill.m_DrillBody->LocalPosition() : engine::Vector3();
	if (VaultDoor* const vault = m_Drill.Vault())
	{
		vault->OnSafeContentCountChanged.Add(this, &DrillVisuals::HandleContentCountChanged);
	}
}

void DrillVisuals::ShowState()
{
	m_LastLocalCop = HumanUtilities::LocalIsCop();
	switch (m_Drill.State())
	{
	case DrillState::Initialize:
	case DrillState::Waiting:
		ShowPrepared();
		break;
	case DrillState::Drilling:
		ShowWork();
		CloseVault(true);
		break;
	case DrillState::Jammed:
	case DrillState::Jamming:
		ShowStandstill();
		break;
	case DrillState::Finished:
		if (VaultDoor* const vault = m_Drill.Vault())
		{
			// Late joiners have missed all earlier states, and with them the opening.
			m_Drill.StateBefore() == DrillState::Initialize ? vault->SetOpen() : vault->StartOpening();
			// They still need the outline, and the drill can't run tasks while it is inactive.
			vault->StartTask(HighlightVault());
		}
		// Its networked state is still received while it is inactive.
		m_Drill.Holder().SetActive(false);
		ShowRest();
		break;
	case DrillState::Disabled:
		ShowRest();
		CloseVault(false);
		break;
	case DrillState::Placing:
		if (IsStuck())
		{
			ShowStandstill();
		}
		break;
	}
}

bool DrillVisuals::IsStuck() const
{
	return m_Drill.State() == DrillState::Jammed || m_Drill.State() == DrillState::Jamming || m_Drill.IsBeingRepaired();
}

void DrillVisuals::ShowStandstill()
{
	m_Drill.Holder().SetActive(true);
	// The client may have missed the Drilling state: if it joined late, or if police jammed the drill at once.
	SetAllActive(m_Drill.m_CopHiddenObjects, true);
	ShowDrillIcon(false);
	HideIndicatorFrom(true);
	ShowEffects(false);
}

void DrillVisuals::ShowPrepared()
{
	// Must come first, because tasks can't start on an inactive object.
	m_Drill.Holder().SetActive(true);
	ShowRest();
	CloseVault(true);
	if (m_Drill.State() == DrillState::Initialize)
	{
		ShowDrillIcon(false);
	}
	else
	{
		m_Drill.StartTask(HighlightVault());
		if (Drill::IsClient())
		{
			ShowDrillIcon(!HumanUtilities::LocalIsCop());
		}
	}
}

void DrillVisuals::ShowWork()
{
	m_Drill.Holder().SetActive(true);
	SetAllActive(m_Drill.m_CopHiddenObjects, true);
	ShowDrillIcon(false);
	HideIndicatorFrom(false);
	ShowEffects(true);
}

void DrillVisuals::ShowRest()
{
	SetAllActive(m_Drill.m_CopHiddenObjects, false);
	HideIndicator();
	ShowEffects(false);
}

void DrillVisuals::ShowToPlayer()
{
	m_LastLocalCop = HumanUtilities::LocalIsCop();
	if (m_Drill.State() != DrillState::Disabled)
	{
		m_Drill.StartTask(HighlightVault()); // late joiners have missed the Waiting state
	}
	if (IsStuck())
	{
		HideIndicatorFrom(true);
		return;
	}
	switch (m_Drill.State())
	{
	case DrillState::Initialize:
	case DrillState::Waiting:
	case DrillState::Placing:
		PlaceBody(0.0f);
		ShowRest();
		ShowDrillIcon(m_Drill.State() != DrillState::Initialize && !m_LastLocalCop);
		break;
	case DrillState::Drilling:
		ShowWork();
		break;
	case DrillState::Jammed:
	case DrillState::Jamming:
	case DrillState::Finished:
	case DrillState::Disabled:
		break;
	}
}

void DrillVisuals::FollowSide()
{
	if (HumanUtilities::LocalIsCop() != m_LastLocalCop)
	{
		ShowToPlayer();
	}
}

// --- Parts ---

void DrillVisuals::HideIndicator()
{
	if (m_Drill.m_Indicator)
	{
		m_Drill.m_Indicator->SetActive(false);
	}
}

void DrillVisuals::HideIndicatorFrom(bool inIsPolice)
{
	if (HumanUtilities::LocalIsCop() == inIsPolice)
	{
		HideIndicator();
	}
}

void DrillVisuals::ShowEffects(bool inAreOn)
{
	if (m_Drill.m_Sparks)
	{
		m_Drill.m_Sparks->SetActive(inAreOn);
	}
	if (m_Animation)
	{
		inAreOn ? m_Animation->Play() : m_Animation->Stop();
	}
	if (m_Drill.m_DrillSound)
	{
		inAreOn ? m_Drill.m_DrillSound->Play() : m_Drill.m_DrillSound->Stop();
	}
	if (m_Drill.m_JammedSound && IsStuck() != m_Drill.m_JammedSound->IsPlaying())
	{
		IsStuck() ? m_Drill.m_JammedSound->Play() : m_Drill.m_JammedSound->Stop();
	}
}

void DrillVisuals::CloseVault(bool inAreObjectsVisible)
{
	if (VaultDoor* const vault = m_Drill.Vault())
	{
		vault->SetClosed();
		vault->SetVisibleObjects(inAreObjectsVisible);
	}
}

void DrillVisuals::ShowDrillIcon(bool inIsVisible)
{
	const VaultDoor* const vault = m_Drill.Vault();
	if (vault != nullptr && vault->DrillIcon() != nullptr)
	{
		vault->DrillIcon()->SetActive(inIsVisible && !m_Drill.IsOutOfPlay());
	}
}

void DrillVisuals::PlaceBody(float inProgress)
{
	if (m_Drill.m_DrillBody)
	{
		m_Drill.m_DrillBody->SetLocalPosition(m_LocalPosition + m_Drill.m_MaxDrilledPos * inProgress);
	}
}

// --- Outline of the safe ---

engine::Task DrillVisuals::HighlightVault()
{
	engine::Until loaded([] {
		const AssetBundlesSceneDataManager* data = AssetBundlesSceneDataManager::Instance();
		return data == nullptr || data->m_IsLoaded;
	});
	co_await loaded;
	OutlineVault();
	AddStencil();
}

void DrillVisuals::OutlineVault()
{
	const VaultDoor* const door = m_Drill.Vault();
	if (door != nullptr && m_VaultRenderers.empty())
	{
		for (engine::Renderer* renderer : door->Holder().GetComponentsInChildren<engine::Renderer>())
		{
			const Materials shared = renderer->SharedMaterials();
			m_VaultRenderers.push_back({renderer, shared, renderer->MaterialInstances()});
		}
	}
	for (const VaultRenderer& vault : m_VaultRenderers)
	{
		if (!vault.Own.empty() && vault.Own.back() != nullptr)
		{
			vault.Own.back()->SetMainColor(m_Drill.DifficultyColor());
		}
	}
	if (door != nullptr)
	{
		HandleContentCountChanged(door->ContentCount());
	}
}

void DrillVisuals::AddStencil()
{
	if (m_IsMaterialAdded || m_Drill.m_WriteToStencilMaterial == nullptr)
	{
		return;
	}
	m_IsMaterialAdded = true;
	for (const engine::Ref<engine::Renderer>& renderer : m_Drill.m_DrillRenderers)
	{
		if (renderer)
		{
			Materials materials = renderer->SharedMaterials();
			materials.insert(materials.begin(), std::make_shared<engine::Material>(*m_Drill.m_WriteToStencilMaterial));
			renderer->SetSharedMaterials(std::move(materials));
		}
	}
}

void DrillVisuals::HandleContentCountChanged(int inCount)
{
	// An emptied safe loses its outline.
	for (const VaultRenderer& vault : m_VaultRenderers)
	{
		if (vault.Renderer)
		{
			vault.Renderer->SetSharedMaterials(inCount > 0 ? vault.Own : vault.Shared);
		}
	}
}
