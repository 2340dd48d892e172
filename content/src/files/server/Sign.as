// How the result of a fight is signed. The class comes to the player with the fight's ticket; the
// server reckons the same.
class Sign {
  function Encrypt(text, param) {
    return MD5.hash(text + param);
  }
}
