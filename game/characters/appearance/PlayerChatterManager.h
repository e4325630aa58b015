#pragma once

#include "game/defs/characters/PlayerCharacter.h"
#include "game/fx/audio/ChatterType.h"
#include "game/net/schema/EventListeners.h"

// Lets the players' characters speak, and hears those of the other players. A scene may be without one.
class PlayerChatterManager final : public GlobalEventListener
{
public:
	static PlayerChatterManager* Instance() { return s_Instance.Get(); }

	// The local player; `Unknown` is its present character.
	void PlayOnSelf(ChatterType inType, bool inSendToOthers, PlayerDefs::PlayerCharacter inCharacter);
	// Only a server tells the others.
	void Play(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inPlayer,
	          bool inSendToOthers);
	static void SendMessageToOthers(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter,
	                                const engine::SceneObject* inTarget);
	static engine::SceneObject* GetTarget(const engine::NetEntity* inEntity);

	void OnEvent(G_PlayerChatterEvent& inEvent) override;

	void HandleCreated() override;

private:
	bool IsCallingForHelp(const engine::SceneObject& inPlayer) const;

	double m_LastCallForHelp = -1.0;
	static inline engine::Ref<PlayerChatterManager> s_Instance;
};
