#pragma once

#include "game/core/scene/ComponentSingleton.h"

struct ClientHolder;

// Reports a defeat for each player who leaves before the match is finished. Survives scene loads until then.
class ClientLeaveWatcher final : public Singletons::ComponentSingleton<ClientLeaveWatcher>
{
public:
	bool IsMatchFinished() const { return m_IsMatchFinished; }
	void SetIsMatchFinished(bool inIsFinished);

	void HandleStarted() override;

private:
	engine::Task StartWatching();
	void OnClientLeaved(ClientHolder& inClient);

	bool m_IsMatchFinished = false;
};
