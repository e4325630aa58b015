#pragma once

#include "game/defs/characters/PlayerCharacter.h"
#include "game/fx/audio/ChatterType.h"
#include "game/net/schema/EventListeners.h"

// Plays the voice lines of player characters, including those received from the network. `Instance` returns nullptr in
// scenes without one.
class PlayerChatterManager final : public GlobalEventListener
{
public:
	static PlayerChatterManager* Instance() { return s_Instance.Get(); }

	// For the local player. `Unknown` means their current character.
	void PlayOnSelf(ChatterType inType, bool inSendToOthers, PlayerDefs::PlayerCharacter inCharacter);
	// Only a server sends it to the others.
	void Play(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inPlayer,
	          bool inSendToOthers);
	static void SendMessageToOthers(ChatterType inType, PlayerDefs::PlayerCharacter inCharacter,
	                                const engine::SceneObject* inTarget);
	static engine::SceneObject* GetTarget(const engine::NetEntity* inEntity);

	void OnEvent(G_PlayerChatterEvent& inEvent) override;

	void HandleCreated() override;

private:
	bool IsCrying(const engine::SceneObject& inPlayer) const; // for help, or while dying

	double m_LastCry = -1.0;
	static inline engine::Ref<PlayerChatterManager> s_Instance;
};
