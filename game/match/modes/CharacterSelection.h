#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class Connection;
}
struct ClientHolder;

// Character selection on the server: which clients have loaded the level, are selecting a character, and have confirmed
// one for this round.
class CharacterSelection
{
public:
	// Returns false if the client was already ready.
	bool AddReady(ClientHolder& inClient);
	bool IsReady(const ClientHolder& inClient) const;
	// Whether any client is selecting.
	bool IsRunning() const { return !m_SelectingClients.empty(); }

	void Begin(ClientHolder& outClient);
	// Clients that haven't chosen get their first character.
	void End(ClientHolder& outClient);
	// The index is 0 to 3, among the characters of the client's side. Ignored unless the client is selecting.
	void Request(int inCharacterIndex, ClientHolder& outClient);
	void Choose(int inCharacterIndex, ClientHolder& outClient);
	// Players who rejoin keep their character.
	void Restore(ClientHolder& outClient);

	void StartNewRound() { m_ConfirmedClients.clear(); }
	void Remove(const ClientHolder& inClient);

	static void LogStep(const char* inStep, const engine::Connection* inConnection);

private:
	using ClientList = std::vector<engine::Ref<ClientHolder>>;

	static bool Contains(const ClientList& inClients, const ClientHolder& inClient);
	static bool AddOnce(ClientList& outClients, ClientHolder& inClient);
	static void Remove(ClientList& outClients, const ClientHolder& inClient);

	ClientList m_ReadyClients;
	ClientList m_SelectingClients;
	ClientList m_ConfirmedClients;
};
