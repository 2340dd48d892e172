// request.h
// What a program asks of the game server, and what it is told.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "localserver/forms.h"

namespace localserver {

struct Request {
  std::string method, path;  // the path without its query
  Form query;
  std::map<std::string, std::string> heads;  // by names in small letters
  std::size_t size = 0;                      // bytes of the body
  bool isLast = false;                       // he wants the connection to end with the answer
  std::string body;

  std::string Head(const std::string& name) const;
  // The body as the fields of a form; it is read once.
  Form& form();

 private:
  std::optional<Form> form_;
};

// Nothing when it is no request. `head` ends with its empty line.
std::optional<Request> ReadHead(std::string_view head);

struct Response {
  int status = 200;
  std::string type = "text/plain";
  std::string body;
  std::vector<std::pair<std::string, std::string>> heads = {};

  bool isToPlayer = false;  // who asked has proved that he is one
  // What is promised beyond the body and never comes; then the server hangs up or falls silent.
  std::size_t missing = 0;
  enum class End { Stay, HangUp, Silence } end = End::Stay;

  std::string Write() const;
};

}  // namespace localserver
