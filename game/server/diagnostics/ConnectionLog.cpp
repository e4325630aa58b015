#include "game/server/diagnostics/ConnectionLog.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "game/core/text/TextBase.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"

namespace
{

const engine::Registration<ConnectionLog> CONNECTION_LOG_REGISTRATION("ConnectionLog");

// Logs the disconnect reason as the player would read it.
void LogEnd(const char* inWhat, const engine::TokenHandle& inToken)
{
	const auto* reason = dynamic_cast<const NetDisconnectToken*>(inToken.get());
	// A reason may be plain text instead of a localization key.
	const std::string text =
	    reason != nullptr ? TextLocalization::TextBase::GetRaw(reason->ErrorMessage).value_or(reason->ErrorMessage)
	                      : "";
	engine::Log::Information(inWhat + (text.empty() ? "" : ": " + text));
}

} // namespace

void ConnectionLog::Connected(engine::Connection&)
{
	engine::Log::Information("Connected");
}

void ConnectionLog::ConnectRefused(const engine::EndPoint&, const engine::TokenHandle& inToken)
{
	LogEnd("Refused", inToken);
}

void ConnectionLog::ConnectFailed(const engine::EndPoint& inEndPoint)
{
	engine::Log::Warning("No response from " + inEndPoint.ToString());
}

void ConnectionLog::Disconnected(engine::Connection& inServer)
{
	LogEnd("Disconnected", inServer.DisconnectToken());
}
