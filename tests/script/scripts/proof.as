// Signs the result of a fight, as a server delivers it with the ticket.
private var seed:int = 7;

public function Encrypt(text:String, parameter:Object):String {
  var key = 'key';
  if (parameter != null && parameter.key is String) { key = parameter.key; }
  var sum = seed;
  for (var i = 0; i < text.length; i++) {
    sum = (sum * 31 + text.charCodeAt(i) + key.charCodeAt(i % key.length)) % 1000003;
  }
  return text + '|' + sum;
}

public function main() {
  return Encrypt('12034', {key: 'abc'});
}
