// Part of the page only while the secure store has to fail. Asks the server at every attempt, so that a retry can succeed.
(() => {
  const { open } = IDBFactory.prototype;
  IDBFactory.prototype.open = function (name, version) {
    if (name === 'quillspire.secure') {
      const request = new XMLHttpRequest();
      request.open('POST', '/__control/secureStoreWorks', false);
      request.send();
      if (request.responseText === 'false') throw new Error('The secure store fails on request.');
    }
    return open.call(this, name, version);
  };
})();
