#pragma once

// What the server knows of a player's connection while it fights: shots are tested against the world of this frame.
struct ClientInfo
{
	int m_ServerFrame = 0; // of the latest command that was executed
};
