#pragma once

#include "engine/net/NetObject.h"

namespace engine
{

// The input of a controlling client for its entity in one simulation step. Its type nests the input as object 1 and the
// result as object 2.
class NetCommand : public NetObject
{
public:
	using NetObject::NetObject;

	NetObject& InputObject() const { return *Object(1); }
	NetObject& ResultObject() const { return *Object(2); }

	// The server frame that the client displayed when it queued the command, for lag compensation.
	int ServerFrame() const { return m_ServerFrame; }

	void Clear() override;

	// --- For engine/net ---
	void SetServerFrame(int inFrame) { m_ServerFrame = inFrame; }
	int Number() const { return m_Number; }
	void SetNumber(int inNumber) { m_Number = inNumber; }

private:
	int m_ServerFrame = 0;
	int m_Number = 0; // sequence number among the entity's commands
};

} // namespace engine
