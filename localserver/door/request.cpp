#include "localserver/door/request.h"

#include "base/text/text.h"

namespace localserver {
namespace {

constexpr std::string_view kLine = "\r\n";

// What stands before `end`; `text` goes on behind it.
std::string_view Cut(std::string_view& text, std::string_view end) {
  const std::string_view part = text.substr(0, text.find(end));
  text.remove_prefix(std::min(part.size() + end.size(), text.size()));
  return part;
}

}  // namespace

std::string Request::Head(const std::string& name) const {
  const auto found = heads.find(name);
  return found == heads.end() ? "" : found->second;
}

Form& Request::form() {
  if (!form_) form_ = ReadForm(body);
  return *form_;
}

std::optional<Request> ReadHead(std::string_view head) {
  Request request;
  std::string_view first = Cut(head, kLine);
  request.method = Cut(first, " ");
  std::string_view address = Cut(first, " ");
  if (!address.starts_with('/') || !first.starts_with("HTTP/1.")) return std::nullopt;
  request.path = base::PercentDecode(Cut(address, "?"));
  request.query = ReadForm(address);
  while (!head.empty()) {
    std::string_view line = Cut(head, kLine);
    const std::string name = base::ToLower(Cut(line, ":"));
    if (!name.empty()) request.heads.emplace(name, base::Trim(line));
  }
  const std::string size = request.Head("content-length");
  const std::optional<int> bytes = size.empty() ? 0 : NumberOf(size);
  if (!bytes || *bytes < 0) return std::nullopt;
  request.size = *bytes;
  request.isLast = first == "HTTP/1.0" || request.Head("connection") == "close";
  return request;
}

std::string Response::Write() const {
  std::string text = "HTTP/1.1 " + std::to_string(status) + " \r\nContent-Type: " + type +
                     "\r\nContent-Length: " + std::to_string(body.size() + missing) + "\r\n";
  for (const auto& [name, value] : heads) text += name + ": " + value + "\r\n";
  if (end == End::HangUp) text += "Connection: close\r\n";
  return text + "\r\n" + body;
}

}  // namespace localserver
