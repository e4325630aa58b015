#pragma once

#include "engine/core/Trackable.h"
#include "engine/net/EndPoint.h"
#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <string>

namespace engine
{

// The remote peer: a client as seen by the server, or the server as seen by a client. Keep it as a `Ref`: it is
// destroyed after the `Disconnected` callbacks.
class Connection final : public Trackable
{
public:
	Connection(std::uint32_t inId, const engine::EndPoint& inEndPoint, TokenHandle inConnectToken);

	// Never 0; unique among the current connections of this process.
	std::uint32_t Id() const { return m_Id; }
	const engine::EndPoint& EndPoint() const { return m_EndPoint; }

	// The token that the client sent with its connect request.
	const TokenHandle& ConnectToken() const { return m_ConnectToken; }
	// On the server: see Transport::ChannelBinding.
	const std::string& ChannelBinding() const { return m_ChannelBinding; }
	// The token that the server sent when it accepted the connection.
	const TokenHandle& AcceptToken() const { return m_AcceptToken; }
	// The reason for the end, for the `Disconnected` callbacks of both peers.
	const TokenHandle& DisconnectToken() const { return m_DisconnectToken; }

	// On the server: set it to false until the client's right to join is confirmed. Until then, it receives no entities
	// or broadcast events, and its own are ignored.
	bool IsAdmitted() const { return m_IsAdmitted; }
	void SetIsAdmitted(bool inIsAdmitted) { m_IsAdmitted = inIsAdmitted; }

	// Data that the game attaches to the connection.
	Trackable* UserData() const { return m_UserData.Get(); }
	void SetUserData(Trackable* inData) { m_UserData = inData; }

	// Takes effect when this frame's packets are sent. The peer still receives the reliable events sent before, and the
	// token. The `Disconnected` callbacks follow in a later frame.
	void Disconnect(TokenHandle inToken = nullptr);

	// Latency: round-trip time (RTT) in seconds.
	float Ping() const;
	// Seconds since the last packet from the peer.
	double SilentSeconds() const;
	// In the last full second, without IP and UDP headers.
	int BitsPerSecondIn() const;
	int BitsPerSecondOut() const;
	// On the server: whether the client has loaded the scene that all peers are in.
	bool HasLoadedScene() const;

	// Set by engine/net.
	void SetChannelBinding(std::string inBinding) { m_ChannelBinding = std::move(inBinding); }
	void SetAcceptToken(TokenHandle inToken) { m_AcceptToken = std::move(inToken); }
	void SetDisconnectToken(TokenHandle inToken) { m_DisconnectToken = std::move(inToken); }

private:
	std::uint32_t m_Id;
	engine::EndPoint m_EndPoint;
	TokenHandle m_ConnectToken;
	std::string m_ChannelBinding;
	bool m_IsAdmitted = true;
	TokenHandle m_AcceptToken;
	TokenHandle m_DisconnectToken;
	Ref<Trackable> m_UserData;
};

} // namespace engine
