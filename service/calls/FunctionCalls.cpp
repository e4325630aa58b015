#include "service/Backend.h"
#include "service/calls/Errors.h"
#include "service/calls/Operations.h"
#include "service/functions/Function.h"
#include "service/functions/Progress.h"

#include <nlohmann/json.hpp>

#include <stdexcept>

namespace service::calls
{

namespace
{

const Function& FunctionFor(const CallContext& inRequest, const std::string& inName)
{
	const Function* function = FindFunction(inName);
	const bool isServer = inRequest.Player == 0;
	const bool isAllowed = function != nullptr && (function->Caller == FunctionCaller::Both ||
	                                               (function->Caller == FunctionCaller::Server) == isServer);
	if (!isAllowed)
	{
		throw ScriptError("unknown function, or not allowed for this caller");
	}
	return *function;
}

Document Run(const CallContext& inRequest, const CloudScriptRequest& inGiven)
{
	const Function& function = FunctionFor(inRequest, inGiven.FunctionName);
	const Document parameter = FromRecord(inGiven.FunctionParameter);
	const Parameters parameters(parameter);
	const bool isNamed = inRequest.Player == 0 && function.PlayerKey != nullptr;
	Account player(inRequest.Context,
	               isNamed ? PlayerIdFromText(parameters.Text(function.PlayerKey)) : inRequest.Player);
	if (isNamed && !player.Exists())
	{
		throw ScriptError("unknown player");
	}
	if (player.Exists())
	{
		CatchUpWithSeason(inRequest.Context, player);
	}
	FunctionCall call{inRequest.Service, inRequest.Context, player,
	                  parameters,        inRequest.Title,   inRequest.ClientAddress};
	Document result = function.Run(call);
	player.Save();
	return result;
}

} // namespace

Reply<CloudScriptResult> ExecuteCloudScript(const CallContext& inCall, const CloudScriptRequest& inGiven)
{
	CloudScriptResult result{.FunctionName = inGiven.FunctionName, .FunctionResult = {}, .Error = {}};
	try
	{
		result.FunctionResult = ToRecord(Run(inCall, inGiven));
		return result;
	}
	catch (const RuleViolation&)
	{
		result.FunctionResult.Set("Error", true);
	}
	catch (const ScriptError& error)
	{
		result.Error = {"ScriptError", error.what(), inGiven.FunctionName};
	}
	catch (const ApiError&)
	{
		throw;
	}
	catch (const std::exception& error)
	{
		throw std::runtime_error(inGiven.FunctionName + ": " + error.what()); // for the log
	}
	throw ReplyWithRollback(JsonRecord::ToText(result));
}

} // namespace service::calls
