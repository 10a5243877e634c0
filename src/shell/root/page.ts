// Nothing to do on phones: only browsers have a page around the app.
