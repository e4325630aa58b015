#pragma once

#include "game/core/scene/ComponentSingleton.h"

// Whoever leaves before the match is finished has lost it. So far it only knows whether that is still possible.
class ClientLeaveWatcher final : public Singletons::ComponentSingleton<ClientLeaveWatcher>
{
public:
	bool IsMatchFinished() const { return m_IsMatchFinished; }
	void SetIsMatchFinished(bool inIsFinished) { m_IsMatchFinished = inIsFinished; }

private:
	bool m_IsMatchFinished = false;
};
