#include "game/hud/round/SafeStatusHUD.h"

#include "engine/core/Fields.h"
#include "game/match/heist/VaultDoor.h"

namespace
{
const engine::Registration<SafeStatusHUD> SAFE_STATUS_REGISTRATION("SafeStatusHUD");
} // namespace

void SafeStatusHUD::Init(VaultDoor* inDoor, const engine::Color&)
{
	Release();
	m_DrillVault = inDoor;
	if (m_DrillVault)
	{
		m_DrillVault->OnSafeStateChanged.Add(this, &SafeStatusHUD::OnSafeStateChanged);
		m_DrillVault->OnSafeContentCountChanged.Add(this, &SafeStatusHUD::OnSafeContentCountChanged);
	}
}

void SafeStatusHUD::Release()
{
	if (m_DrillVault)
	{
		m_DrillVault->OnSafeStateChanged.Remove(this, &SafeStatusHUD::OnSafeStateChanged);
		m_DrillVault->OnSafeContentCountChanged.Remove(this, &SafeStatusHUD::OnSafeContentCountChanged);
		m_DrillVault = nullptr;
	}
}

void SafeStatusHUD::OnSafeStateChanged(VaultDoor& inDoor)
{
	if (m_DrillVault != &inDoor)
	{
		Release();
		return;
	}
	// The content of a closed safe doesn't change.
	m_DrillVault->OnSafeContentCountChanged.Remove(this, &SafeStatusHUD::OnSafeContentCountChanged);
	if (inDoor.State() != VaultDoor::SafeState::Closed)
	{
		m_DrillVault->OnSafeContentCountChanged.Add(this, &SafeStatusHUD::OnSafeContentCountChanged);
	}
}
