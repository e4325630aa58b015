#include "game/match/heist/Drill.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/assets/bundles/AssetBundlesSceneDataManager.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/defs/match/ColorDefs.h"
#include "game/match/heist/SetAllActive.h"
#include "game/match/heist/VaultDoor.h"

// Visuals of a drill and its safe for each state, the same on every peer.

void Drill::HandleCreated()
{
	m_Animation = GetComponent<engine::ClipPlayer>();
	m_LocalPosition = m_DrillBody ? m_DrillBody->LocalPosition() : engine::Vector3();
	if (m_Vault)
	{
		m_Vault->SetDifficulty(m_Difficulty);
		m_Vault->OnSafeContentCountChanged.Add(this, &Drill::HandleContentCountChanged);
		m_Vault->OnRangeChange.Add(this, &Drill::HandleRangeChanged);
	}
}

void Drill::HandleRangeChanged(bool inIsInRange)
{
	m_IsInRange = inIsInRange;
	OnRangeChange(*this, inIsInRange);
}

void Drill::ShowState()
{
	switch (m_State)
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
		if (m_Vault)
		{
			// Late joiners have missed all earlier states, and with them the opening.
			m_StateBefore == DrillState::Initialize ? m_Vault->SetOpen() : m_Vault->StartOpening();
			// They still need the outline, and the drill can't run tasks while it is inactive.
			m_Vault->StartTask(HighlightVault());
		}
		// Its networked state is still received while it is inactive.
		Holder().SetActive(false);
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

bool Drill::IsStuck() const
{
	return m_State == DrillState::Jammed || m_State == DrillState::Jamming || IsBeingRepaired();
}

void Drill::ShowStandstill()
{
	Holder().SetActive(true);
	// The client may have missed the Drilling state: if it joined late, or if police jammed the drill at once.
	SetAllActive(m_CopHiddenObjects, true);
	ShowDrillIcon(false);
	HideIndicatorFrom(true);
	ShowEffects(false);
}

void Drill::ShowPrepared()
{
	// Must come first, because tasks can't start on an inactive object.
	Holder().SetActive(true);
	ShowRest();
	CloseVault(true);
	if (m_State == DrillState::Initialize)
	{
		ShowDrillIcon(false);
	}
	else
	{
		StartTask(HighlightVault());
		if (IsClient())
		{
			ShowDrillIcon(!HumanUtilities::LocalIsCop());
		}
	}
}

void Drill::ShowWork()
{
	Holder().SetActive(true);
	SetAllActive(m_CopHiddenObjects, true);
	ShowDrillIcon(false);
	HideIndicatorFrom(false);
	ShowEffects(true);
}

void Drill::ShowRest()
{
	SetAllActive(m_CopHiddenObjects, false);
	HideIndicator();
	ShowEffects(false);
}

void Drill::FollowSide()
{
	m_LastLocalCop = HumanUtilities::LocalIsCop();
	if (m_State != DrillState::Disabled)
	{
		StartTask(HighlightVault()); // late joiners have missed the Waiting state
	}
	if (IsStuck())
	{
		HideIndicatorFrom(true);
		return;
	}
	switch (m_State)
	{
	case DrillState::Initialize:
	case DrillState::Waiting:
	case DrillState::Placing:
		PlaceBody(0.0f);
		ShowRest();
		ShowDrillIcon(m_State != DrillState::Initialize && !m_LastLocalCop);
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

void Drill::SetIsExtraTime(bool inIsExtraTime)
{
	m_IsExtraTime = inIsExtraTime;
	if (IsOutOfPlay())
	{
		ShowDrillIcon(false);
	}
}

// --- Parts ---

void Drill::HideIndicator()
{
	if (m_Indicator)
	{
		m_Indicator->SetActive(false);
	}
}

void Drill::HideIndicatorFrom(bool inIsPolice)
{
	if (HumanUtilities::LocalIsCop() == inIsPolice)
	{
		HideIndicator();
	}
}

void Drill::ShowEffects(bool inAreOn)
{
	if (m_Sparks)
	{
		m_Sparks->SetActive(inAreOn);
	}
	if (m_Animation)
	{
		inAreOn ? m_Animation->Play() : m_Animation->Stop();
	}
	if (m_DrillSound)
	{
		inAreOn ? m_DrillSound->Play() : m_DrillSound->Stop();
	}
	if (m_JammedSound && IsStuck() != m_JammedSound->IsPlaying())
	{
		IsStuck() ? m_JammedSound->Play() : m_JammedSound->Stop();
	}
}

void Drill::CloseVault(bool inAreObjectsVisible)
{
	if (m_Vault)
	{
		m_Vault->SetClosed();
		m_Vault->SetVisibleObjects(inAreObjectsVisible);
	}
}

void Drill::ShowDrillIcon(bool inIsVisible)
{
	if (m_Vault && m_Vault->DrillIcon() != nullptr)
	{
		m_Vault->DrillIcon()->SetActive(inIsVisible && !IsOutOfPlay());
	}
}

void Drill::PlaceBody(float inProgress)
{
	if (m_DrillBody)
	{
		m_DrillBody->SetLocalPosition(m_LocalPosition + m_MaxDrilledPos * inProgress);
	}
}

// --- Outline of the safe ---

engine::Task Drill::HighlightVault()
{
	engine::Until loaded([] {
		const AssetBundlesSceneDataManager* data = AssetBundlesSceneDataManager::Instance();
		return data == nullptr || data->m_IsLoaded;
	});
	co_await loaded;
	OutlineVault();
	AddStencil();
}

void Drill::OutlineVault()
{
	if (m_Vault && m_VaultRenderers.empty())
	{
		for (engine::Renderer* renderer : m_Vault->Holder().GetComponentsInChildren<engine::Renderer>())
		{
			const Materials shared = renderer->SharedMaterials();
			m_VaultRenderers.push_back({renderer, shared, renderer->MaterialInstances()});
		}
	}
	for (const VaultRenderer& vault : m_VaultRenderers)
	{
		if (!vault.Own.empty() && vault.Own.back() != nullptr)
		{
			vault.Own.back()->SetMainColor(DifficultyColor());
		}
	}
	if (m_Vault)
	{
		HandleContentCountChanged(m_Vault->ContentCount());
	}
}

void Drill::AddStencil()
{
	if (m_IsMaterialAdded || m_WriteToStencilMaterial == nullptr)
	{
		return;
	}
	m_IsMaterialAdded = true;
	for (const engine::Ref<engine::Renderer>& renderer : m_DrillRenderers)
	{
		if (renderer)
		{
			Materials materials = renderer->SharedMaterials();
			materials.insert(materials.begin(), std::make_shared<engine::Material>(*m_WriteToStencilMaterial));
			renderer->SetSharedMaterials(std::move(materials));
		}
	}
}

void Drill::HandleContentCountChanged(int inCount)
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

engine::Color Drill::DifficultyColor() const
{
	return m_Difficulty == DrillDifficulty::Premium ? ColorDefs::SafeGold : engine::Color();
}
