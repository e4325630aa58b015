#pragma once

#include "engine/net/NetObject.h"

namespace engine
{

// What a controlling client wants of its entity in one simulation step. Its type nests the input as object 1 and the
// result as object 2.
class NetCommand : public NetObject
{
public:
	using NetObject::NetObject;

	NetObject& InputObject() const { return *Object(1); }
	NetObject& ResultObject() const { return *Object(2); }

	// The server frame that the client was drawing when it queued the command.
	int ServerFrame() const { return m_ServerFrame; }

	void Clear() override;

	// --- For the layer ---
	void SetServerFrame(int inFrame) { m_ServerFrame = inFrame; }
	int Number() const { return m_Number; }
	void SetNumber(int inNumber) { m_Number = inNumber; }

private:
	int m_ServerFrame = 0;
	int m_Number = 0; // counts the commands of one entity's controller
};

} // namespace engine
