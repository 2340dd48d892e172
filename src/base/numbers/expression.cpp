/*
 * Compile cuts the text into tokens once, and Evaluate runs them through two stacks, one of
 * operands and one of waiting operators, so an Expression can be evaluated again with other
 * values. A new operator first lets waiting ones of its own or greater strength act, and the end
 * lets the rest act. Parentheses go on no stack: they only raise the strength of the operators
 * inside them.
 */
#include "base/numbers/expression.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "base/numbers/rounding.h"
#include "base/value/value.h"

namespace base {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
// Strengths run from 10 to 13, so one level must add more than 3: the + in 2^(1+3) has 10 + 12 =
// 22 and acts before the ^ with 12.
constexpr int kParenthesis = 12;  // what each parenthesis adds to the strength of an operator

int StrengthOf(char mark) {
  switch (mark) {
    case '+':
    case '-':
      return 10;
    case '*':
    case '/':
    case '\\':
      return 11;
    case '^':
    case '%':
      return 12;
    case '<':
    case '>':
      return 13;
    default:
      return 0;
  }
}

double Apply(char mark, double left, double right) {
  switch (mark) {
    case '+':
      return left + right;
    case '-':
      return left - right;
    case '*':
      return left * right;
    case '/':
      return left / right;
    case '\\':
      return ToInt32(left / right);
    case '^':
      return std::pow(left, right);
    case '%':
      return std::fmod(left, right);
    default:
      break;
  }
  // Comparisons with NaN are false, so min and max would keep or lose it depending on its side.
  if (std::isnan(left) || std::isnan(right)) return kNaN;
  return mark == '<' ? std::min(left, right) : std::max(left, right);
}

// A stack that takes no memory unless an expression is unusually deep.
template <class T>
class Stack {
 public:
  void Push(T item) {
    if (size_ < few_.size()) {
      few_[size_] = item;
    } else {
      more_.push_back(item);
    }
    ++size_;
  }
  T Pop() {
    const T top = this->top();
    // The size is lowered first: if it is still 32 or more, the item just read was in more_ and
    // must leave it too.
    if (--size_ >= few_.size()) more_.pop_back();
    return top;
  }
  const T& top() const { return size_ <= few_.size() ? few_[size_ - 1] : more_.back(); }
  bool empty() const { return size_ == 0; }

 private:
  std::array<T, 32> few_;
  std::vector<T> more_;
  std::size_t size_ = 0;
};

}  // namespace

// One evaluation: operators wait until a weaker one, or the end, lets them act.
class Expression::Run {
 public:
  // False when two operands stand side by side.
  bool Take(double operand) {
    if (before_ == Before::Operand) return false;
    operands_.Push(operand);
    before_ = Before::Operand;
    return true;
  }

  // As if the value's text stood here.
  bool TakeBound(double value) {
    // Written as "not below 0" so that NaN goes to Take as it is. With x = -3, "2^x" runs as
    // 2^0-3, which is -2, and "5x" as 5-3, which is 2, while x = 3 makes "5x" fail.
    if (!(value < 0)) return Take(value);
    TakeOperator('-');
    return Take(-value);
  }

  bool Open() {
    if (before_ == Before::Operand) return false;
    depth_ += kParenthesis;
    before_ = Before::Start;
    return true;
  }

  bool Close() {
    if (depth_ == 0) return false;
    // "(3+)" gets NaN as its right operand. Empty parentheses leave before_ at Start, so the
    // operand still counts as missing afterwards.
    if (before_ == Before::Operator) Take(kNaN);
    depth_ -= kParenthesis;
    return true;
  }

  void TakeOperator(char mark) {
    const bool sign = mark == '+' || mark == '-';
    // For 3*-2 a 0 goes on the stack, then the weaker minus lets 3*0 act, and 0-2 gives -2.
    if (before_ != Before::Operand) Take(sign ? 0 : kNaN);  // a sign acts on a 0 before it
    // Equal strength acts too, which groups from the left: in 8-3-2 the second minus finds the
    // first waiting and makes 5 of it, then 3 is left.
    const int strength = StrengthOf(mark) + depth_;
    while (!operators_.empty() && operators_.top().strength >= strength) Act();
    operators_.Push({mark, strength});
    before_ = Before::Operator;
  }

  std::optional<double> Finish() {
    // An operator or "(" may still wait for its right operand. Open parentheses need no closing
    // here: "(2+3" is 5.
    if (before_ != Before::Operand && !operators_.empty()) Take(kNaN);
    while (!operators_.empty()) Act();
    if (operands_.empty()) return {};
    return operands_.top();
  }

 private:
  enum class Before { Start, Operator, Operand };  // what stands before the next token
  struct Operator {
    char mark;
    int strength;
  };

  void Act() {
    // The right operand was pushed last. Both are there because each operator is pushed after its
    // left operand, and callers fill in a missing right one before they let it act.
    const double right = operands_.Pop();
    const double left = operands_.Pop();
    operands_.Push(Apply(operators_.Pop().mark, left, right));
  }

  Stack<double> operands_;
  Stack<Operator> operators_;
  int depth_ = 0;
  Before before_ = Before::Start;
};

Expression Expression::Compile(std::string_view text, std::span<const std::string> names) {
  std::string dense(text);
  // Spaces do not separate: "1 2" becomes 12, and a name with a space in it is not found.
  std::erase(dense, ' ');
  std::string_view rest = dense;

  const auto longestName = [&] {
    std::size_t found = names.size();
    for (std::size_t i = 0; i < names.size(); ++i) {
      // An empty name would match everywhere and take no characters, so the loop below would not
      // end. With "a" and "ab" as names, "ab+1" begins with "ab"; names.size() stands for no
      // match.
      if (names[i].empty() || !rest.starts_with(names[i])) continue;
      if (found == names.size() || names[i].size() > names[found].size()) found = i;
    }
    return found;
  };

  Expression expression;
  while (!rest.empty()) {
    Token token;
    std::size_t length = 1;
    if (const std::size_t name = longestName(); name < names.size()) {
      token.kind = Token::Kind::Variable;
      token.variable = name;
      length = names[name].size();
    } else if (rest[0] == '.' || (rest[0] >= '0' && rest[0] <= '9')) {
      token.kind = Token::Kind::Number;
      // A number that runs to the end gives npos, which must be cut to what is left.
      length = std::min(rest.find_first_not_of(".0123456789"), rest.size());
      token.number = TextToNumber(rest.substr(0, length));
    } else {
      token.mark = rest[0];
    }
    expression.tokens_.push_back(token);
    rest.remove_prefix(length);
  }

  // An operator or "(" at the end has no effect, but a sign alone is 0.
  std::vector<Token>& tokens = expression.tokens_;
  // Only one mark is dropped: "5+" is 5, but "5+-" keeps its plus and comes out as NaN. A lone "*"
  // leaves no tokens and so no value.
  if (tokens.empty() || tokens.back().kind != Token::Kind::Mark) return expression;
  const char last = tokens.back().mark;
  const bool alone = tokens.size() == 1 && (last == '+' || last == '-');
  if (alone) tokens = {{.kind = Token::Kind::Number}};
  if (!alone && (last == '(' || StrengthOf(last))) tokens.pop_back();
  return expression;
}

std::optional<double> Expression::Evaluate(std::span<const double> values) const {
  Run run;
  for (const Token& token : tokens_) {
    bool fits = true;
    if (token.kind == Token::Kind::Number) {
      fits = run.Take(token.number);
    } else if (token.kind == Token::Kind::Variable) {
      // A variable without a value counts as NaN.
      fits = run.TakeBound(token.variable < values.size() ? values[token.variable] : kNaN);
    } else if (token.mark == '(') {
      fits = run.Open();
    } else if (token.mark == ')') {
      fits = run.Close();
    } else if (StrengthOf(token.mark)) {
      run.TakeOperator(token.mark);
    } else {
      fits = false;
    }
    if (!fits) return kNaN;
  }
  return run.Finish();
}

std::optional<double> Evaluate(std::string_view text) {
  return Expression::Compile(text).Evaluate();
}

}  // namespace base
