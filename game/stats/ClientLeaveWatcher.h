#pragma once

#include "game/core/ComponentSingleton.h"

// Notes who leaves a match before its end. A match may be without it.
class ClientLeaveWatcher : public Singletons::ComponentSingleton<ClientLeaveWatcher>
{
public:
	bool IsMatchFinished() const { return m_IsMatchFinished; }
	void SetIsMatchFinished(bool inIsFinished) { m_IsMatchFinished = inIsFinished; }

private:
	bool m_IsMatchFinished = false;
};
