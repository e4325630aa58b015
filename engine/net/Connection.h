#pragma once

#include "engine/core/Trackable.h"
#include "engine/net/EndPoint.h"
#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <string>

namespace engine
{

// The other end: a client as the server sees it, or the server as a client does. Keep it as a `Ref`: it is gone after
// the `Disconnected` callbacks.
class Connection final : public Trackable
{
public:
	Connection(std::uint32_t inId, const engine::EndPoint& inEndPoint, TokenHandle inConnectToken);

	// Never 0, and of no other present connection of this process.
	std::uint32_t Id() const { return m_Id; }
	const engine::EndPoint& EndPoint() const { return m_EndPoint; }

	// What the client presented.
	const TokenHandle& ConnectToken() const { return m_ConnectToken; }
	// On the server: the random text that it gave the client before, for this connection alone.
	const std::string& Number() const { return m_Number; }
	// What the server answered with when it accepted.
	const TokenHandle& AcceptToken() const { return m_AcceptToken; }
	// Why it ended, for the `Disconnected` callbacks of both ends.
	const TokenHandle& DisconnectToken() const { return m_DisconnectToken; }

	// Whatever the game ties to it.
	Trackable* UserData() const { return m_UserData.Get(); }
	void SetUserData(Trackable* inData) { m_UserData = inData; }

	// Takes effect with this frame's publishing; the other end still gets the reliable events sent before, and the
	// token. The `Disconnected` callbacks follow in a later frame.
	void Disconnect(TokenHandle inToken = nullptr);

	// Seconds for there and back.
	float Ping() const;
	// How long nothing has come from the other end.
	double SilentSeconds() const;
	// Of the last full second, everything that the transport carried.
	int BitsPerSecondIn() const;
	int BitsPerSecondOut() const;
	// On the server: the client has finished loading the scene that all peers are in.
	bool HasLoadedScene() const;

	// For the layer.
	void SetNonce(std::string inNumber) { m_Number = std::move(inNumber); }
	void SetAcceptToken(TokenHandle inToken) { m_AcceptToken = std::move(inToken); }
	void SetDisconnectToken(TokenHandle inToken) { m_DisconnectToken = std::move(inToken); }

private:
	std::uint32_t m_Id;
	engine::EndPoint m_EndPoint;
	TokenHandle m_ConnectToken;
	std::string m_Number;
	TokenHandle m_AcceptToken;
	TokenHandle m_DisconnectToken;
	Ref<Trackable> m_UserData;
};

} // namespace engine
